/*
 * Checks that old codes, mails, records, messages, tokens and log pages go away without holding up
 * calls. Most tests fill a table within one commit, then send "settle" calls and count the rows
 * after each, since the cleaning happens a little at a time. Those in which age matters use a
 * stepped clock. The loops stop after 100 polls, so a cleanup that stands still fails instead of
 * hanging.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class CleanupTests : CallersTest
{
    private readonly SteppedTime _time = new();

    [Fact]
    public async Task ExpiredCodesAreDeletedInStepsBetweenCalls()
    {
        const int expired = 1000;
        using var cloud = Begin(DefaultOptions with { Time = _time });
        var learner = From("10.0.0.1");
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        // The sum makes the inserts run, as the range is lazy, and gives the commit a result.
        await cloud.RunAsync(() => cloud.Commit(() => Enumerable.Range(0, expired).Sum(
            i => cloud.Store.Execute("INSERT INTO codes VALUES ($1, 'Identity', 'ann', '', $2)", $"{i}", (long)i))));
        await Ask(cloud, learner, nameof(Accounts.GetTokenAsync));
        // An ordinary call does not have to wait for the cleanup: all 1000 codes are still there
        // after it.
        Assert.Equal(expired, await Count());

        List<long> left = [];
        for (var polls = 0; polls < 100 && await Count() > 0; polls++)
        {
            left.Add(await Count());
            await Ask(cloud, learner, "settle");
        }

        Assert.Equal(0, await Count());
        // Deleting everything at once would leave only the count 1000 in the list. Four different
        // counts prove at least three partial steps before the last one.
        Assert.InRange(left.Distinct().Count(), 4, 100);
        // The learner's own session is still valid and must survive the cleanup.
        Assert.NotNull(await cloud.RunAsync(() => cloud.Accounts.Sessions.FindUser(learner.SessionCode)));

        Task<long> Count() => cloud.RunAsync(
            () => cloud.Store.QueryNumber("SELECT COUNT(*) FROM codes WHERE uid = 'ann'"));
    }

    /// <summary>Whoever never reads an answer would otherwise fill the memory with them.</summary>
    [Theory]
    [InlineData("default/read")]
    [InlineData("configuration/read")]
    public async Task NoCallIsReadWhileManyAnswersAreUnread(string name)
    {
        using var cloud = Begin(DefaultOptions);
        using BufferMonitor buffers = new();
        using CancellationTokenSource end = new();
        using UnreadSocket socket = new(CloudProtocol.EncodeCall(
            new(name, CallData.CreateMap(("path", "users/somebody")), OfflineRule.Fail)));
        using var openConnection = new ConnectionLimit(1).Add("", socket.Abort);
        using DeviceConnection connection =
            new(socket, cloud, From("10.0.0.1"), new MemoryQuota(1 << 20), buffers, openConnection);
        var running = connection.RunAsync(end.Token);
        await Until(() => socket.CallCount >= 5);
        // Each round trip passes through the cloud's thread, which gives the connection 300
        // chances to read on. It must stop within ten calls regardless.
        for (var i = 0; i < 300; i++)
            await cloud.RunAsync(() => cloud.Now);
        Assert.InRange(socket.CallCount, 5, 10);
        socket.Abort();
        await end.CancelAsync();
        // The connection has to end before the method does, because the socket, buffers and cloud
        // it uses are disposed then.
        await running;
    }

    [Fact]
    public async Task ExpiredMailsAreSearchedForSeldom()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Folder, "outbox")).FullName;
        Outbox outbox = new(folder);
        var expired = WriteExpired();
        outbox.AddMail(null, "ann@school.example", "First", "");
        await Until(() => !File.Exists(expired));
        WriteExpired();
        outbox.AddMail(null, "ann@school.example", "Second", "");
        // The second mail comes too soon after the first search to start another.
        Assert.True(File.Exists(expired));
        // A new outbox on the same folder searches with its first mail, so the pause is not
        // remembered in the folder.
        new Outbox(folder).AddMail(null, "ann@school.example", "Third", "");
        await Until(() => !File.Exists(expired));

        // The last one that a search finds, so that the search has ended when the mail is gone.
        string WriteExpired()
        {
            var mail = Path.Combine(folder, "last.eml");
            File.WriteAllText(mail, "Subject: Old");
            File.SetLastWriteTimeUtc(mail, DateTime.UtcNow.AddDays(-2));
            return mail;
        }
    }

    [Fact]
    public async Task OnlyTheNewestRecordsStay()
    {
        using var cloud = Begin(DefaultOptions with { Time = _time });
        // Of these 1001 records, the newest 301 are 20,700 and 701 to 1000. They are just those
        // less than 20,000 below the highest number.
        await cloud.RunAsync(() => cloud.Commit(() => Enumerable.Range(1, 1000).Append(20_700).Sum(
            i => cloud.Store.Execute("INSERT INTO records VALUES ($1, 0, 'a', 0, NULL, 'x', '', '')", (long)i))));
        var learner = From("10.0.0.1");
        for (var polls = 0; polls < 100 && await Count() > 301; polls++)
            await Ask(cloud, learner, "settle");
        // The loop also ends if too many are deleted, which the exact count then reveals.
        Assert.Equal(301, await Count());

        Task<long> Count() => cloud.RunAsync(() => cloud.Store.QueryNumber("SELECT COUNT(*) FROM records"));
    }

    [Fact]
    public async Task AMessageWaitsForMonthsHoweverManyOthersGet()
    {
        using var cloud = Begin(DefaultOptions with { Time = _time });
        var (learner, stranger) = (From("10.0.0.1"), From("10.0.0.2"));
        foreach (var device in new[] { learner, stranger })
            await Ask(cloud, device, "greet", ("secret", device.NetworkAddress));
        await cloud.RunAsync(() => cloud.Commit(() =>
        {
            cloud.Messages.Send(learner.DeviceToken, new(null, "Practise!", new Dictionary<string, string>()));
            // The flood goes to another device, and must not push out the single message that was
            // sent before it.
            for (var i = 0; i < 2000; i++)
                cloud.Messages.Send(stranger.DeviceToken, new(null, $"{i}", new Dictionary<string, string>()));
            return true;
        }));
        _time.Now += TimeSpan.FromDays(60);
        // Gives the cleanup an opportunity before the learner fetches, so that the message is
        // known to have outlived it.
        await Ask(cloud, stranger, "settle");
        var waiting = new CallData(await Ask(cloud, learner, "messages/fetch"))["messages"];
        Assert.Equal("Practise!", Tree.At(Assert.Single(Tree.Children(waiting)).Value, ["text"]));

        // After 120 days in all, even messages that nobody fetched are gone.
        _time.Now += TimeSpan.FromDays(60);
        for (var polls = 0; polls < 100 && await Count() > 0; polls++)
            await Ask(cloud, stranger, "settle");
        Assert.Equal(0, await Count());

        Task<long> Count() => cloud.RunAsync(() => cloud.Store.QueryNumber("SELECT COUNT(*) FROM messages"));
    }

    /// <summary>All of them are deleted at once with the account.</summary>
    [Fact]
    public async Task AnAccountKeepsOnlyItsNewestTokens()
    {
        using var cloud = Begin(DefaultOptions with { Time = _time });
        var learner = From("10.0.0.1");
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        var tokens = new string[300];
        for (var i = 0; i < tokens.Length; i++)
        {
            // The clock moves only here, and gives each token an age of its own.
            _time.Now += TimeSpan.FromSeconds(1);
            tokens[i] = (string)(await Ask(cloud, learner, nameof(Accounts.GetTokenAsync)))!;
            // Each secret is another device, which is noted.
            await Ask(cloud, From("10.0.0.1"), "greet", ("secret", $"{i}"), ("session", learner.SessionCode));
        }

        Assert.Null(await cloud.Accounts.FindUserAsync(tokens[0]));
        // This is token 210, with 89 newer ones after it.
        Assert.Equal(learner.Uid, (await cloud.Accounts.FindUserAsync(tokens[^90]))?.Uid);
        Assert.InRange(
            await cloud.RunAsync(() => cloud.Store.QueryNumber("SELECT COUNT(*) FROM codes")), 190, 210);
    }

    [Fact]
    public async Task SigningOutWithoutAnAccountLeavesNothing()
    {
        using var cloud = Begin(DefaultOptions);
        var stranger = From("10.0.0.1");
        for (var i = 1; i <= 10; i++)
        {
            // The first await hands over the task that was started on the cloud's thread, the
            // second waits for the answer itself.
            await await cloud.RunAsync(() => cloud.Dispatcher.AnswerAsync(
                stranger, nameof(Accounts.SignOutAsync), new(CallData.CreateMap(("session", "none")), i, i)));
        }

        Assert.Equal(0, await cloud.RunAsync(() => cloud.Store.QueryNumber("SELECT COUNT(*) FROM done")));
    }

    /// <summary>Copying all of it at once would hold up the next write for a second.</summary>
    [Fact]
    public async Task ALogThatABackupHasKeptLongIsCopiedBetweenWrites()
    {
        using Backend.SqliteStore file = new(CloudFile), backup = new(CloudFile);
        file.UseServerMode();
        file.Execute("CREATE TABLE texts (text TEXT)");
        backup.Execute("BEGIN");
        // BEGIN alone takes no snapshot in SQLite. Only this first read does, and from then on the
        // log cannot be reused from its start.
        backup.QueryNumber("SELECT COUNT(*) FROM texts");
        // Zero means that SQLite no longer copies the log as part of a commit. Each poll adds
        // another 200,000 characters, so the log grows until the store switches to that.
        await Until(() => WriteAndReadLimit() == 0);
        backup.Execute("COMMIT");
        // With the reader gone the log can be copied completely, after which the automatic copying
        // has to return.
        await Until(() => WriteAndReadLimit() > 0);

        long WriteAndReadLimit()
        {
            file.Write(() => file.Execute("INSERT INTO texts VALUES ($1)", new string('x', 200_000)));
            return file.QueryNumber("PRAGMA wal_autocheckpoint");
        }
    }
}
