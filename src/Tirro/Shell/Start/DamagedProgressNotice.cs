using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Explains what has become of the file that held the learner's progress.</summary>
internal static class DamagedProgressNotice
{
    /// <summary>Tells the learner that the file with their progress was damaged and repaired, or that an earlier
    /// version has written it, if this start has found that.</summary>
    public static void Show() => ServiceManager.Get<Cloud>().Then(static cloud =>
    {
        if (cloud.DamagedFile is { } file)
        {
            Clipboard.ShowCopyPopup(
                "Your progress was repaired",
                "Its file was damaged. All that could still be read is back, and the old file is kept here:\n\n" + file,
                "Copy the path", file);
        }
        else if (cloud.SetAsideFile is { } earlierFile)
        {
            Clipboard.ShowCopyPopup(
                "Tirro begins anew",
                "This version can't read the progress of the last one. The old file is kept here:\n\n" + earlierFile,
                "Copy the path", earlierFile);
        }
    });
}
