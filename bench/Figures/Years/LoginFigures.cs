/*
 * Measures how long stored progress takes to arrive on a computer that has none of it yet. Print
 * lets LongTermFigures create a learner, reads the progress from that local database and stores it
 * on a server under a new account. MeasureAsync then signs in to this account from an empty
 * folder, through a DistantServer that delays messages, and times the first read.
 */
using System.Diagnostics;
using Backend;

namespace Figures;

/// <summary>How long a learner of five years waits for their progress on a new computer, near the server and far from it.
/// Goal: 3 s.</summary>
internal static class LoginFigures
{
    private static readonly EmailCredential Learner = new("noa@example.org", "four strings");

    public static async Task Print(string[] args)
    {
        await using var server = await MeasuredServer.StartAsync();
        var folder = Directory.CreateTempSubdirectory("login-").FullName;
        // Returns once the other process has ended, so its database can be opened here.
        LongTermFigures.CreateLearner(folder);
        var data = Folders.CreateBelow(folder).Data;
        object? progress;
        using (Cloud own = new(new(Path.Combine(data, "cloud.db"), data)))
            progress = (await ProgressOf(own).GetValueAsync()).Value;
        using (Cloud home = new(new(MeasuredServer.Address, Path.Combine(folder, "home"))))
        {
            // Has to come before ProgressOf, which takes the uid of whoever is signed in.
            await home.Accounts.CreateUserAsync(Learner);
            await ProgressOf(home).SetValueAsync(progress);
        }

        // Each distance gets a folder of its own; otherwise the second login would find what the
        // first one had kept.
        foreach (var milliseconds in new[] { 0, 100 })
            await MeasureAsync(server, Path.Combine(folder, $"school{milliseconds}"), milliseconds);
        Directory.Delete(folder, recursive: true);
    }

    /// <param name="milliseconds">How long a message takes to the server and back.</param>
    private static async Task MeasureAsync(MeasuredServer server, string folder, int milliseconds)
    {
        using DistantServer distant = new(new(MeasuredServer.Address), TimeSpan.FromMilliseconds(milliseconds / 2.0));
        using Cloud school = new(new(distant.Address, folder));
        await school.Accounts.SignInAsync(Learner);
        // Taken after signing in, so that neither figure includes the password check. The delay is
        // halved above because it applies to each direction: 100 ms there and back are 50 ms one
        // way.
        var busy = server.ProcessorTime;
        var start = Stopwatch.GetTimestamp();
        await ProgressOf(school).GetCachedValueAsync();
        Console.WriteLine(
            $"A server {milliseconds,3} ms away: {Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s, " +
            $"{(server.ProcessorTime - busy).TotalMilliseconds:0} ms of its processor");
    }

    /// <summary>
    /// The uid is part of the path, so home and school reach the same node only because both use
    /// the same account.
    /// </summary>
    private static DatabaseReference ProgressOf(Cloud cloud) =>
        cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}");
}
