using Tirro.UI;

namespace Tirro.Shell;

/// <summary>For links and buttons that lead nowhere: whoever has followed one learns why nothing opens.</summary>
internal static class DeadLink
{
    private const float Seconds = 4;

    public static void Tell() => Show("This link can't be opened. Is it complete?");

    public static void TellOfPage() => Show("This page can't be opened right now.");

    public static void TellOfPopup() => Show("A message can't be shown right now.");

    /// <summary>It still works once there is a network.</summary>
    public static void TellUnreached() => Show("No network. Open the link again when it's back.");

    private static void Show(string words) =>
        ToastManager.Show(words, Looks.Icon("info"), position: ToastPosition.Bottom, duration: Seconds);
}
