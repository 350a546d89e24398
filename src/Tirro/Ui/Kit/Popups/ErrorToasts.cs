namespace Tirro.UI;

/// <summary>Shows toasts that explain why something didn't work.</summary>
internal static class ErrorToasts
{
    /// <summary>The minimum time of a toast, since the learner doesn't expect it.</summary>
    private const float MinSeconds = 4;

    public static void ShowInvalidLink() => Show("This link can't be opened. Is it complete?", "info");

    public static void ShowUnavailablePage() => Show("This page can't be opened right now.", "info");

    public static void ShowUnavailablePopup() => Show("A message can't be shown right now.", "info");

    /// <summary>Explains that a link can't be opened now, but again when there is a network.</summary>
    public static void ShowNoNetwork() => Show("No network. Open the link again when it's back.", "info");

    public static void Show(
        string text, string icon = "warning", ToastPosition position = ToastPosition.Bottom,
        bool endsWithPage = false) => ToastManager.Show(
            text, Theme.Icon(icon), position: position,
            duration: Math.Max(MinSeconds, ToastManager.SecondsToRead(text)), endsWithPage: endsWithPage);
}
