namespace Tirro.UI;

/// <summary>What could not be opened or shown: whoever has clicked learns why nothing happens.</summary>
internal static class Regrets
{
    private const float Seconds = 4;

    public static void TellOfLink() => Show("This link can't be opened. Is it complete?");

    public static void TellOfPage() => Show("This page can't be opened right now.");

    public static void TellOfPopup() => Show("A message can't be shown right now.");

    /// <summary>It still works once there is a network.</summary>
    public static void TellUnreached() => Show("No network. Open the link again when it's back.");

    private static void Show(string words) =>
        ToastManager.Show(words, Looks.Icon("info"), position: ToastPosition.Bottom, duration: Seconds);
}
