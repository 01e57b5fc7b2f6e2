package com.dvk.pellmark.interfaces;

/** A phone that knows its channel and its maker. */
public class NativeHelperBase {
    public static String getPlatformId() {
        return "10002";
    }

    public static String getPhoneBrand() {
        return null;
    }

    public static String getPhoneModel() {
        return "墨 \uD83D\uDCF1";
    }
}
