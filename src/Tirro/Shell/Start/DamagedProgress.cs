using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Tells that the file with the progress was damaged, once, at the start that has found it.</summary>
internal static class DamagedProgress
{
    public static void Show() => ServiceManager.Get<Cloud>().Then(static cloud =>
    {
        if (cloud.DamagedFile is { } file)
        {
            Clipboard.ShowCopyPopup(
                "Your progress was repaired",
                "Its file was damaged. All that could still be read is back, and the old file is kept here:\n\n" + file,
                "Copy the path", file);
        }
    });
}
