namespace Tirro.UI;

/// <summary>What could not be done, opened or shown: whoever has clicked learns why nothing happens.</summary>
internal static class ErrorToasts
{
    /// <summary>Nobody expects them.</summary>
    private const float MinSeconds = 4;

    public static void ShowInvalidLink() => Show("This link can't be opened. Is it complete?", "info");

    public static void ShowUnavailablePage() => Show("This page can't be opened right now.", "info");

    public static void ShowUnavailablePopup() => Show("A message can't be shown right now.", "info");

    /// <summary>It still works once there is a network.</summary>
    public static void ShowNoNetwork() => Show("No network. Open the link again when it's back.", "info");

    public static void Show(
        string words, string icon = "warning", ToastPosition position = ToastPosition.Bottom) => ToastManager.Show(
            words, Theme.Icon(icon), position: position,
            duration: Math.Max(MinSeconds, ToastManager.SecondsToRead(words)));
}
