/*
 * Sends calls from simulated callers straight to the dispatcher of an in-process server and checks
 * which of them it refuses. A caller has an address and, optionally, a name for the computer, so a
 * test can let several computers share one address or let one guesser appear under many. The usual
 * course is to use up a limit with one caller and then to show that another is still served. Where
 * time matters, a SteppedTime goes into the options and is moved by hand. Loops that run into a
 * limit also have an upper bound, so a missing limit fails an assertion instead of running
 * forever.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class GuessingTests : CallersTest
{
    [Fact]
    public async Task GuessingDelaysOnlyTheGuesser()
    {
        using var cloud = Begin(DefaultOptions with { ComputersPerAddress = 50 });
        var (home, stranger) = (From("10.0.0.1"), From("10.0.0.2"));
        await Ask(home, nameof(Accounts.CreateUserAsync), "four strings");
        // Five guesses are answered as wrong passwords. From the sixth attempt on, the answer is
        // TooManyTries.
        for (var i = 0; i < 5; i++)
            await Fails(CloudError.WrongPassword, Ask(stranger, nameof(Accounts.SignInAsync), "a guess"));
        // Even the right password is refused now, so a guesser can't tell a hit from a miss once
        // the tries are used up.
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.SignInAsync), "four strings"));
        // The owner is at another address and doesn't notice the stranger's failures.
        await Ask(home, nameof(Accounts.SignInAsync), "four strings");

        // Failed attempts don't lock out a logged-out learner on the same network.
        var neighbour = From("10.0.0.1", "neighbour");
        // The neighbour shares the address of the owner but is another computer, and gets five
        // tries like the stranger.
        for (var i = 0; i < 5; i++)
            await Fails(CloudError.WrongPassword, Ask(neighbour, nameof(Accounts.SignInAsync), "a guess"));
        await Fails(CloudError.TooManyTries, Ask(neighbour, nameof(Accounts.SignInAsync), "four strings"));
        // The owner has to be signed out first. Otherwise the next sign-in wouldn't show that a
        // logged-out computer still gets in at the address where the neighbour was just refused.
        await cloud.Dispatcher.AnswerAsync(
            home, nameof(Accounts.SignOutAsync), new(CallData.CreateMap(("session", home.SessionCode))));
        await Ask(home, nameof(Accounts.SignInAsync), "four strings");

        // The number of mails is limited, too.
        for (var i = 0; i < 5; i++)
            await Ask(stranger, nameof(Accounts.SendPasswordResetAsync));
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.SendPasswordResetAsync)));

        // So are queries for existing accounts.
        for (var i = 0; i < 200; i++)
        {
            // Ends at the first error of any kind. The assertion below then makes sure that the
            // error for a further query is TooManyTries, and fails if 200 queries were not enough
            // to reach the limit.
            if (await Xunit.Record.ExceptionAsync(() => Ask(stranger, nameof(Accounts.ProvidersOfAsync))) is not null)
                break;
        }

        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.ProvidersOfAsync)));
        // The stranger has used up the queries, and now asks for an e-mail without an account. The
        // error is the same as for an existing one, so it can't serve as another way to find
        // accounts.
        foreach (var call in new[] { nameof(Accounts.SendPasswordResetAsync), nameof(Accounts.SignInAsync) })
        {
            await Fails(CloudError.TooManyTries, CallersTest.Ask(
                cloud, stranger, call, ("email", "nobody@example.org"), ("password", "a guess")));
        }

        await Ask(home, nameof(Accounts.ProvidersOfAsync));
        // His neighbours can still sign up.
        await CallersTest.Ask(
            cloud, From("10.0.0.2", "newcomer"), nameof(Accounts.CreateUserAsync), ("email", "new@example.org"),
            ("password", "four strings"));

        // Hides the inherited Ask and fills in the e-mail of the one account. Calls about other
        // e-mails therefore have to name CallersTest.Ask. Without a password, the map holds null
        // for it.
        Task<object?> Ask(Caller caller, string call, string? password = null) => cloud.Dispatcher.AnswerAsync(
            caller, call, new(CallData.CreateMap(("email", "noa@example.org"), ("password", password))));
    }

    /// <summary>All computers of a school have the same address. A classmate who guesses passwords is recognised
    /// because he hasn't used as many computers before.</summary>
    [Fact]
    public async Task GuessingAtASchoolDoesNotLockItsKnownComputers()
    {
        // The server takes its time from this clock, so the hours below pass at once and the
        // guesses further down all happen at the same moment.
        SteppedTime time = new();
        using var cloud = Begin(DefaultOptions with { Time = time });
        await Ask(From("10.0.0.1"), nameof(Accounts.CreateUserAsync), "noa", "four strings");
        // Other learners use the same computer. It is known for accounts that log in there regularly.
        var computer = From("10.0.0.2", "computer");
        await Ask(computer, nameof(Accounts.CreateUserAsync), "ben", "something");
        // Two rounds, for 0 and 20: Ben signs out, 20 hours pass, and he signs in again. With his
        // sign-up, he has then used this computer at three moments spread over 40 hours.
        for (var hours = 0; hours < 40; hours += 20)
        {
            await cloud.Dispatcher.AnswerAsync(
                computer, nameof(Accounts.SignOutAsync), new(CallData.CreateMap(("session", computer.SessionCode))));
            time.Now += TimeSpan.FromHours(20);
            await Ask(computer, nameof(Accounts.SignInAsync), "ben", "something");
        }

        // By hand, and with a script that pretends to be another computer each time.
        var classmate = From("10.0.0.2", "classmate");
        // The same computer guesses each time, so it gets exactly five answers.
        Assert.Equal(5, await Guess(() => classmate));
        // Here each guess comes from a new computer, so counting per computer would never stop it.
        // The sum may reach 30, which leaves the script at most 25 guesses beyond the five made by
        // hand.
        var guesses = 5 + await Guess(() => From("10.0.0.2", Secrets.Create()));
        Assert.InRange(guesses, 5, 30);
        // Noa has not signed in on this computer before, but Ben has. That is enough for it to be
        // served although the guesses from its address are used up.
        await Ask(computer, nameof(Accounts.SignInAsync), "noa", "four strings");
        // A successful login doesn't reset the limit for the attacker.
        Assert.Equal(0, await Guess(() => From("10.0.0.2", Secrets.Create())));

        // A teacher may log in on all computers.
        for (var computers = 0; computers < 50; computers++)
            await Ask(From("10.0.0.4", Secrets.Create()), nameof(Accounts.SignInAsync), "noa", "four strings");

        // Attackers with many addresses are limited as well, and she can still log in from another one.
        for (var place = 1; place < 100; place++)
            guesses += await Guess(() => From($"10.0.1.{place}"));
        // The sum includes the guesses made at the school. If each of the 99 addresses had five
        // tries of its own, it would be near 500, so staying below 200 needs a limit that spans
        // addresses.
        Assert.InRange(guesses, 50, 200);
        // A minute later, the owner gets in from an address that hasn't been used so far.
        time.Now += TimeSpan.FromMinutes(1);
        await Ask(From("10.0.0.3"), nameof(Accounts.SignInAsync), "noa", "four strings");

        Task<object?> Ask(Caller caller, string call, string name, string password) => CallersTest.Ask(
            cloud, caller, call, ("email", $"{name}@example.org"), ("password", password));

        // Returns how many guesses were answered before the first other outcome. The function is
        // called anew for each guess: one that returns a fixed caller repeats the same computer,
        // one that creates a caller presents another each time.
        async Task<int> Guess(Func<Caller> from)
        {
            var guesses = 0;
            // Goes on only after WrongPassword. TooManyTries ends the loop, and so would a
            // successful sign-in, for which the recorded exception is null.
            while (guesses < 1000 && await Xunit.Record.ExceptionAsync(
                () => Ask(from(), nameof(Accounts.SignInAsync), "noa", "a guess")) is CloudException
                { Code: CloudError.WrongPassword })
            {
                guesses++;
            }

            return guesses;
        }
    }

    /// <summary>Checking a password takes a moment, in which the connection may be lost. The device reconnects, and
    /// continues as before.</summary>
    [Fact]
    public async Task ADisconnectionDuringTheLoginKeepsTheOldUser()
    {
        using var cloud = Begin(DefaultOptions);
        // Slow hashing, so that the device disconnects before its password is checked.
        (var few, Secrets.Iterations) = (Secrets.Iterations, 200_000);
        await Ask(From("10.0.0.1"), nameof(Accounts.CreateUserAsync));
        Secrets.Iterations = few;
        var device = From("10.0.0.2");
        await Ask(device, nameof(Accounts.SignInAnonymouslyAsync));
        // Read before the connection is lost, since the session of the anonymous user is what the
        // device presents when it returns.
        var session = device.SessionCode;
        // The outer await yields the task of the sign-in, not its result, and Fails then waits for
        // that. Starting the sign-in and posting the disconnection in one function makes sure that
        // the disconnection is queued right behind it.
        await Fails(CloudError.Network, await cloud.RunAsync(() =>
        {
            var entering = Ask(device, nameof(Accounts.SignInAsync));
            // Disconnects while the password is checked.
            cloud.Post(() => cloud.Disconnect(device));
            return entering;
        }));
        // A new caller stands for the reconnected device. An answer other than null shows that the
        // anonymous session has survived the unfinished sign-in.
        Assert.NotNull(await cloud.Dispatcher.AnswerAsync(
            From("10.0.0.2"), "greet", new(CallData.CreateMap(("secret", "a"), ("session", session)))));

        Task<object?> Ask(Caller caller, string call) => cloud.Dispatcher.AnswerAsync(
            caller, call, new(CallData.CreateMap(("email", "noa@example.org"), ("password", "four strings"))));
    }

    /// <summary>Otherwise a stranger who hangs up after each sign-up would keep the next learner waiting.</summary>
    [Fact]
    public async Task NoPasswordIsHashedForADisconnectedDevice()
    {
        using var cloud = Begin(DefaultOptions);
        // The first two arguments are null, which works because a disconnected caller is refused
        // before they are needed.
        var passwords =
            await cloud.RunAsync(() => new PasswordChecker(null!, null!, cloud.Store, DefaultOptions));
        var stranger = From("10.0.0.1");
        stranger.Disconnect();
        await Fails(CloudError.Network, passwords.HashAsync("four strings", stranger));
    }

    [Fact]
    public async Task OthersCanLogInAfterANeighbourUsedUpAllTries()
    {
        // Room for one computer per address, so that the neighbour alone can use up what both
        // share.
        using var cloud = Begin(DefaultOptions with { ComputersPerAddress = 1 });
        var (neighbour, computer) = (From("10.0.0.1"), From("10.0.0.1", "another computer"));
        await Ask(From("10.0.0.2"), nameof(Accounts.CreateUserAsync), "noa@example.org", "four strings");
        // Each query asks for another e-mail, so a limit per account could not be what ends the
        // loop.
        await Assert.ThrowsAsync<CloudException>(async () =>
        {
            for (var i = 0; i < 100; i++)
                await Ask(neighbour, nameof(Accounts.ProvidersOfAsync), $"{i}@example.org");
        });
        // The error doesn't reveal whether an account exists.
        foreach (var email in new[] { "noa@example.org", "nobody@example.org" })
            await Fails(CloudError.TooManyTries, Ask(computer, nameof(Accounts.SignInAsync), email, "a guess"));
        // The right password is accepted from the computer whose wrong one was just answered with
        // TooManyTries. The password is thus still compared when the address has no tries left,
        // and only the answer to a wrong one changes.
        await Ask(computer, nameof(Accounts.SignInAsync), "noa@example.org", "four strings");
        Assert.NotNull(computer.Uid);

        Task<object?> Ask(Caller caller, string call, string email, string? password = null) =>
            CallersTest.Ask(cloud, caller, call, ("email", email), ("password", password));
    }

    [Fact]
    public async Task LimitsTheRateOfCallsPerAddress()
    {
        SteppedTime time = new();
        using var cloud = Begin(DefaultOptions with { ComputersPerAddress = 1, Time = time });
        var school = From("10.0.0.1");
        var answered = 0;
        for (var second = 0; second < 100; second++)
        {
            // Records the error instead of throwing, so that refused calls count as 0 and the
            // clock goes on.
            answered += await Xunit.Record.ExceptionAsync(Ask) is null ? 1 : 0;
            time.Now += TimeSpan.FromSeconds(1);
        }

        // Three at first, then one every five seconds.
        Assert.InRange(answered, 21, 24);

        Task<object?> Ask() => cloud.Dispatcher.AnswerAsync(
            school, nameof(Accounts.ProvidersOfAsync), new(CallData.CreateMap(("email", "noa@example.org"))));
    }

    [Fact]
    public async Task TheWriteQuotaOfANeighbourDoesNotAffectOthers()
    {
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 5_000_000, ComputersPerAddress = 1 });
        var (learner, neighbour) = (From("10.0.0.1", "learner"), From("10.0.0.1", "neighbour"));
        await Ask(learner, nameof(Accounts.CreateUserAsync));
        var written = 0;
        // Stops at the first refused write, which has to come before the thousandth.
        while (written < 1000 && await Xunit.Record.ExceptionAsync(WriteAnew) is null)
            written++;
        Assert.InRange(written, 1, 999);
        await Ask(From("10.0.0.1", "another"), nameof(Accounts.SignInAsync));
        // The learner's small write has to succeed although the neighbour at the same address is
        // now refused. An exception here would fail the test.
        await Write(learner, $"v1/users/{learner.Uid}/stars", 7);

        Task<object?> Ask(Caller caller, string call) => cloud.Dispatcher.AnswerAsync(
            caller, call, new(CallData.CreateMap(("email", "noa@example.org"), ("password", "four strings"))));

        async Task WriteAnew()
        {
            await cloud.Dispatcher.AnswerAsync(neighbour, nameof(Accounts.SignInAnonymouslyAsync), new(null));
            // The value is tiny, but the call states a length of 2,000,000 bytes. Two such calls
            // fit into the 5,000,000 of an account and a third doesn't. The uid is read after the
            // sign-in, so the path belongs to the current user.
            await Write(neighbour, $"v1/users/{neighbour.Uid}/heap", 1, 2_000_000);
        }

        async Task Write(Caller caller, string path, long value, int length = 100)
        {
            CallData call = new(
                CallData.CreateMap(("writes", NodeWrite.ToData([new(NodePath.Split(path), value)]))), length: length);
            // The first await yields the task of the call, the second its outcome. Without the
            // second, a refused write would go unnoticed.
            await await cloud.RunAsync(() => cloud.Dispatcher.AnswerAsync(caller, "default/write", call));
        }
    }

    /// <summary>The first learner creates the nodes below which everybody has their own.</summary>
    [Fact]
    public async Task ALearnerCanBeginAtAServerForOneComputer()
    {
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 200_000_000, ComputersPerAddress = 1 });
        var learner = From("10.0.0.1");
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        // Each round uses another top node, v0 to v9, so the nodes above the learner's own are
        // missing every time. None of these writes may be refused.
        for (var i = 0; i < 10; i++)
        {
            await Ask(cloud, learner, "default/write", ("writes", NodeWrite.ToData(
                [new([$"v{i}", "users", learner.Uid!, "stars"], 7L)])));
        }
    }

    [Fact]
    public async Task LimitsTheNumberOfScheduledTasks()
    {
        // The byte quota is generous, so that the number of tasks is what ends the loop.
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 200_000_000 });
        var stranger = From("10.0.0.2");
        await cloud.Dispatcher.AnswerAsync(stranger, nameof(Accounts.SignInAnonymouslyAsync), new(null));
        var left = 0;
        while (left < 10_000 && await Xunit.Record.ExceptionAsync(() => Leave(left)) is null)
            left++;
        Assert.InRange(left, 1000, 5000);

        async Task Leave(int task)
        {
            // The date is far off, so that no task becomes due while the test counts them.
            var value = CallData.CreateMap(("uid", stranger.Uid), ("date", "2099-01-01"));
            CallData call =
                new(CallData.CreateMap(("writes", NodeWrite.ToData([new(["queue-v1", $"{task}"], value)]))));
            await await cloud.RunAsync(() => cloud.Dispatcher.AnswerAsync(stranger, "default/write", call));
        }
    }

    [Fact]
    public async Task LimitsWritesToSharedNodes()
    {
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 20_000_000 });
        var stranger = From("10.0.0.2");
        await cloud.Dispatcher.AnswerAsync(stranger, nameof(Accounts.SignInAnonymouslyAsync), new(null));
        // A node with 1000 entries, which is written under a new name each time until the server
        // refuses.
        var heap = Tree.Normalise(Enumerable.Range(0, 1000).ToDictionary(static i => $"{i}", static object? (i) => i));
        // Below a shared node, writing ends after 5 to 50 copies, while the learner's own place
        // takes at least 50. The second figure may be 100, the bound of the loop, so it need not
        // end with a refusal.
        Assert.InRange(await Fill("common"), 5, 50);
        // A single learner can use only a small share of the remaining space.
        Assert.InRange(await Fill($"v1/users/{stranger.Uid}"), 50, 100);

        async Task<int> Fill(string place)
        {
            var written = 0;
            while (written < 100 && await Xunit.Record.ExceptionAsync(() => Write($"{place}/{written}")) is null)
                written++;
            return written;
        }

        async Task Write(string path)
        {
            CallData call = new(CallData.CreateMap(("writes", NodeWrite.ToData([new(NodePath.Split(path), heap)]))));
            await await cloud.RunAsync(() => cloud.Dispatcher.AnswerAsync(stranger, "default/write", call));
        }
    }
}
