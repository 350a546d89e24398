/*
 * Checks where the mail for a password reset ends up: with the device that created the account,
 * not with the one that asked. One test listens on both devices and uses the code in the link to
 * sign in. The other moves the folder of the cloud's file and then looks into the device's outbox.
 */
namespace Backend.Tests;

public sealed class MailboxTests : DevicesTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    [Fact]
    public async Task ReportsAMailRequestedOnAnotherDevice()
    {
        var (own, guest) = (Open("a"), Open("b"));
        await own.Accounts.CreateUserAsync(Noa);
        TaskCompletionSource<Mail> arrived = new();
        // SetResult throws on a second call, so it accepts one mail only.
        own.Accounts.MailArrived += arrived.SetResult;
        List<Mail> leaked = [];
        guest.Accounts.MailArrived += leaked.Add;
        await guest.Accounts.SendPasswordResetAsync("noa@example.org");
        var mail = await arrived.Task.WaitAsync(TimeSpan.FromSeconds(30));
        await guest.Accounts.ResetPasswordAsync(mail.Link.Split("code=")[1], "another one");
        await guest.Accounts.SignInAsync(new("noa@example.org", "another one"));
        // Only the mailbox may know the link.
        Assert.Empty(leaked);
    }

    /// <summary>Several users of a computer can share the cloud's file. Their own folders don't move with it.</summary>
    [Theory]
    [InlineData("old", "new/moved")]
    [InlineData("older", "older")]
    public async Task AMovedFolderStillGetsItsMails(string device, string deviceAfterwards)
    {
        // In the first case the device's folder is the cloud's folder, so both move together.
        // "older" begins with the same letters but lies beside it and stays.
        var (old, moved) = (Path.Combine(Folder, "old"), Path.Combine(Folder, "new", "moved"));
        var cloud = Open(new CloudOptions(CloudOptions.GetLocalPath(old), Path.Combine(Folder, device)));
        await cloud.Accounts.CreateUserAsync(Noa);
        await cloud.Accounts.SignOutAsync();
        // Must come before the move, which open files can prevent.
        Close(cloud);
        // Directory.Move doesn't create the parent of its target.
        Directory.CreateDirectory(Path.Combine(Folder, "new"));
        Directory.Move(old, moved);
        var folder = Path.Combine(Folder, deviceAfterwards);
        await Open(new CloudOptions(CloudOptions.GetLocalPath(moved), folder)).Accounts
            .SendPasswordResetAsync("noa@example.org");
        Assert.Single(Directory.GetFiles(Path.Combine(folder, "outbox")));
    }
}
