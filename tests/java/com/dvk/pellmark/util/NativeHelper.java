package com.dvk.pellmark.util;

/** Stands in for the operator's code: it writes down what it is told. */
public class NativeHelper {
    private static final StringBuilder heard = new StringBuilder();

    public static void setServer(String place) {
        heard.append("server ").append(place).append('\n');
    }

    public static void setMoneyNum(int amount, int kind) {
        heard.append("money ").append(amount).append(' ').append(kind).append('\n');
    }

    /** The player needs a moment, and answers on a thread of the operator's own. */
    public static void showLogin() {
        new Thread(() -> NativeCallbacks.platformLoginBack("10002,42,证明,小梅😀")).start();
    }

    /** All that the game may be told, some of it no text. */
    public static void tellEverything() throws InterruptedException {
        final Thread thread = new Thread(() -> {
            NativeCallbacks.platformLoginBack(null);
            NativeCallbacks.platformLoginBack("10002,42,\uD83D,half a character");
            NativeCallbacks.logout();
            NativeCallbacks.closeToGame();
        });
        thread.start();
        thread.join();
    }

    public static void setLevel(int level) {
        throw new IllegalStateException("the operator's code has a fault");
    }

    public static String heard() {
        return heard.toString();
    }

    public static double mix(long whole, float real, double finer, boolean negative) {
        final double sum = (double) whole + real + finer;
        return negative ? -sum : sum;
    }
}
