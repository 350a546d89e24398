using Tirro.UI;

namespace Tirro.Shell;

/// <summary>For links from outside that lead nowhere: whoever has followed one learns why nothing opens.</summary>
internal static class DeadLink
{
    private const float Seconds = 4;

    public static void Tell() => ToastManager.Show(
        "This link can't be opened. Is it complete?", Looks.Icon("info"), position: ToastPosition.Bottom,
        duration: Seconds);
}
