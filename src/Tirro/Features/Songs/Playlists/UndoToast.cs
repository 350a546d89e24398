namespace Tirro.Songs;

/// <summary>Shows a toast about a change, with a button to undo it.</summary>
internal static class UndoToast
{
    /// <summary>Long enough to read the message and to react.</summary>
    private const float DurationSeconds = 6;

    public static void Show(string message, string icon, Action undo) => ToastManager.Show(
        message, Theme.Icon(icon), position: ToastPosition.Bottom, duration: DurationSeconds,
        action: new("Undo", undo));
}
