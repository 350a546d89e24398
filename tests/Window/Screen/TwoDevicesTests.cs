/*
 * Runs the program against one cloud file from two device folders, and checks that the device
 * started last keeps control of the learner's progress. The second folder is a copy of the first,
 * so both belong to the same account. The test looks into the database through Read, and takes a
 * changed owner entry as the sign that a start has claimed the progress.
 */
using Backend;

namespace Window.Tests;

/// <summary>A learner with two devices that share a cloud.</summary>
public sealed class TwoDevicesTests : IDisposable
{
    private const string Tuning = "model/ukulele_tuning";

    /// <summary>
    /// With quotes, because Read returns raw JSON.
    /// </summary>
    private const string LowG = "\"LowG\"";

    private readonly VirtualScreen _screen = new();
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("devices-");

    private string CloudFile => Path.Combine(_folder.FullName, "cloud.db");

    public void Dispose()
    {
        _screen.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void TheLastActiveDeviceKeepsTheProgress()
    {
        string phone = Path.Combine(_folder.FullName, "phone"), laptop = Path.Combine(_folder.FullName, "laptop");
        using (var window = Open(phone))
            window.WaitFor(_ => Owner(phone) != "", "the learner's account");
        // The first window is closed by now, so the copy contains the account and isn't taken
        // while that program still writes.
        Copy(phone, laptop);

        // Each start claims the progress. A late start would take it from the next device.
        var owner = Owner(phone);
        using var first = Open(phone);
        first.WaitFor(_ => Owner(phone) != owner, "the first device");
        owner = Owner(phone);
        using (var second = Open(laptop, "tirro://home/?instrument=ukulele&type=LowG"))
        {
            second.WaitFor(_ => Owner(phone) != owner, "the second device");
            second.WaitFor(_ => StoredTuning(phone) == LowG, "the new tuning");
            // Changes on the first device are no longer uploaded.
            first.Click(206, 810);
            first.Click(206, 300);
            // Nothing signals that an upload didn't happen, so a wrong one gets 1.5 seconds to
            // arrive before the value is checked.
            Thread.Sleep(1500);
        }

        Assert.Equal((LowG, ""), (StoredTuning(phone), first.Errors));
    }

    private ProgramWindow Open(string device, params string[] link) =>
        _screen.Open("Tirro", ["--data", device, "--cloud", CloudFile, .. link]);

    private string StoredTuning(string device) => Read(device, Tuning);

    /// <summary>
    /// Without the JSON quotes. A missing entry gives an empty text too, which the first wait takes
    /// as "no owner yet".
    /// </summary>
    private string Owner(string device) => Read(device, "owner/owner").Trim('"');

    /// <summary>Reads a value from the database of a device.</summary>
    private string Read(string device, string path)
    {
        var folder = Folders.CreateBelow(device).Data;
        // The test asks before the program has created the cloud file or an account. An empty text
        // then lets WaitFor try again.
        if (!File.Exists(CloudFile))
            return "";
        using Cloud cloud = new(new(CloudFile, folder));
        if (cloud.Accounts.CurrentUser is not { } user)
            return "";
        var found = cloud.Database.Root.Child($"v1/users/{user.Uid}/apps/tirro/{path}").GetValueAsync().GetAwaiter()
            .GetResult();
        return found.GetRawJsonValue() ?? "";
    }

    private static void Copy(string from, string to)
    {
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            // Throws if the target exists, so the destination must be a new folder.
            File.Copy(file, target);
        }
    }
}
