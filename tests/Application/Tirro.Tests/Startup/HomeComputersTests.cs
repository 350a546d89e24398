/*
 * Checks how a data folder is treated when it turns up on another computer. A note in the folder
 * lists the computers that know it, and PrepareFolder compares this computer with the note: it
 * returns true when the start can go on and false when the learner has to be asked first. Each
 * test prepares a folder with CreateLearner, runs the check, and then looks at the current user
 * and the files. All state lies in the folder, so every check uses a new registry, as a new start
 * would.
 */
using Backend;
using Tirro.Shell;

namespace Tirro.Tests;

/// <summary>Moves a data folder to another computer.</summary>
public sealed class HomeComputersTests : IDisposable
{
    /// <summary>
    /// Any line that doesn't stand for this computer will do.
    /// </summary>
    private const string OtherComputer = "another computer\n";

    private readonly string _folder = Directory.CreateTempSubdirectory("home-").FullName;

    private CloudOptions Options => new(CloudOptions.GetLocalPath(_folder), _folder);

    private string Note => Path.Combine(_folder, "computers");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// A missing or empty note is accepted and this computer is added. A note with only another
    /// computer leads to the question if the learner was welcomed or has an account; either is
    /// enough.
    /// </summary>
    [Theory]
    [InlineData(null, true, false, true)] // Everybody who has played before there was such a note.
    [InlineData("", true, false, true)]
    [InlineData(OtherComputer, true, false, false)]
    [InlineData(OtherComputer, false, true, false)]
    public async Task RecognisesTheLearnerOfThisComputer(
        string? note, bool isWelcomed, bool hasAccount, bool goesOn)
    {
        var uid = await CreateLearner(note, isWelcomed, hasAccount);
        Assert.Equal(goesOn, Check());
        Assert.Equal(uid, CurrentUid());
        // The note may change only if the start goes on. While the question is open, it must stay
        // as it was.
        Assert.Equal(goesOn, File.Exists(Note) && await File.ReadAllTextAsync(Note) != note);
    }

    /// <param name="isLaunched">Otherwise the program got no further than the splash.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ComputersWithACopiedImageGetTheirOwnLearner(bool isLaunched)
    {
        // A learner without an account who hasn't finished the welcome has nothing to lose, so the
        // check drops that user without a question.
        await CreateLearner(OtherComputer, isWelcomed: isLaunched ? false : null, hasAccount: false);
        await File.WriteAllTextAsync(Path.Combine(_folder, CloudOptions.ServerUrlFile), "https://cloud.school.example");
        Assert.True(Check());
        Assert.Null(CurrentUid());
        // The chosen server belongs to the image and not to the learner, so it must survive the
        // new beginning.
        Assert.Equal("https://cloud.school.example", CloudOptions.ChooseLocation(_folder, null));
        Assert.True(Check());
    }

    [Fact]
    public async Task ConfirmingTheLearnerEndsTheQuestionOnBothComputers()
    {
        var uid = await CreateLearner(OtherComputer, isWelcomed: true, hasAccount: false);
        new ComputerRegistry(Options).AddThisComputer();
        Assert.True(Check());
        Assert.Equal(uid, CurrentUid());
        // This computer is added after the other one, which therefore stays recognised, too.
        Assert.StartsWith(OtherComputer, await File.ReadAllTextAsync(Note));
    }

    /// <summary>The program can be killed at any step, and the next start completes the work.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    [InlineData(100)]
    public async Task ANewLearnerStartsAnewAndTheOldProgressIsMoved(int moved)
    {
        var uid = await CreateLearner(OtherComputer, isWelcomed: true, hasAccount: false);
        // The note is left out because it doesn't move with the old progress.
        var before = Directory.GetFiles(_folder).Where(file => file != Note).Order().ToList();
        // The draft folder marks a move that has begun. Even with no file in it yet, the check
        // must finish the move instead of asking again. The rows stop before the first file, after
        // two files and after all of them.
        var draft = Directory.CreateDirectory(Path.Combine(_folder, "former-draft")).FullName;
        foreach (var file in before.Take(moved))
            File.Move(file, Path.Combine(draft, Path.GetFileName(file)));
        // The start creates this file before it checks.
        DeviceFile.ReadOrCreate(_folder, "device-id", static () => "new");
        Assert.True(Check());
        Assert.Null(CurrentUid());
        Assert.Equal(
            before.Select(Path.GetFileName),
            Directory.GetFiles(Path.Combine(_folder, "former-1")).Select(Path.GetFileName).Order());
        Assert.True(Check());

        // Puts the old progress back as the data folder. It lies inside the folder to be deleted,
        // so it first moves beside it. Having no note, it is accepted like a folder from before
        // there were notes.
        Directory.Move(Path.Combine(_folder, "former-1"), _folder + ".former");
        Directory.Delete(_folder, recursive: true);
        Directory.Move(_folder + ".former", _folder);
        Assert.True(Check());
        // Otherwise a server would take both computers for the same device.
        Assert.DoesNotContain(Directory.GetFiles(_folder), static file => file.EndsWith("message-token"));
        Assert.Equal(uid, CurrentUid());
    }

    private bool Check() => new ComputerRegistry(Options).PrepareFolder(static () => { });

    /// <summary>
    /// Closes the cloud again at once, so its database isn't open while a later check moves files.
    /// </summary>
    private string? CurrentUid()
    {
        using Cloud cloud = new(Options);
        return cloud.Accounts.CurrentUser?.Uid;
    }

    /// <summary>Creates a data folder with a signed-in user, and returns the id of that user.</summary>
    private async Task<string?> CreateLearner(string? note, bool? isWelcomed, bool hasAccount)
    {
        using Cloud cloud = new(Options);
        var user = await (hasAccount
            ? cloud.Accounts.CreateUserAsync(new("noa@example.org", "four strings"))
            : cloud.Accounts.SignInAnonymouslyAsync());
        Preferences preferences = new(_folder);
        preferences.Set("sessions", 1);
        // Null leaves the key out, as if the onboarding had never been reached; true stores 0 for
        // finished, and false stores 1 for pending.
        if (isWelcomed is { } known)
            preferences.Set(OnboardingLauncher.PendingKey, known ? 0 : 1);
        preferences.Flush();

        if (note is not null)
            await File.WriteAllTextAsync(Note, note);
        return user.Uid;
    }
}
