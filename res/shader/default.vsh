// The usual way from a node's corner to the screen.
attribute vec2 place;
attribute vec2 pixel;
attribute vec4 tint;
uniform vec4 projection;
varying vec2 at;
varying vec4 colour;

void main() {
    gl_Position = vec4(place * projection.xy + projection.zw, 0.0, 1.0);
    at = pixel;
    colour = tint;
}
