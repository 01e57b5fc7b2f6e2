package com.dvk.pellmark.util;

/** What the operator's code tells the game, from whatever thread it likes. */
public class NativeCallbacks {
    static {
        System.loadLibrary("moya");
    }

    public static native void closeToGame();

    /** Platform id, user id, token and account name, separated by commas. */
    public static native void platformLoginBack(String result);

    public static native void logout();
}
