// The picture in shades of grey, as bright as the eye sees its colours.
precision mediump float;
uniform sampler2D picture;
varying vec2 at;
varying vec4 colour;

void main() {
    vec4 shown = texture2D(picture, at) * colour;
    gl_FragColor = vec4(vec3(dot(shown.rgb, vec3(0.299, 0.587, 0.114))), shown.a);
}
