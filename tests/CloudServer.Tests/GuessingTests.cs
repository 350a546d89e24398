using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class GuessingTests : DevicesTest
{
    [Fact]
    public async Task AStrangerWhoGuessesWaitsAndTheLearnerDoesNot()
    {
        using var cloud = Begin(new(CloudFile, Folder) { ComputersOfPlace = 50 });
        var (home, stranger) = (From("10.0.0.1"), From("10.0.0.2"));
        await Ask(home, nameof(Accounts.CreateUserAsync), "four strings");
        for (var i = 0; i < 5; i++)
            await Fails(CloudError.WrongPassword, Ask(stranger, nameof(Accounts.SignInAsync), "a guess"));
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.SignInAsync), "four strings"));
        await Ask(home, nameof(Accounts.SignInAsync), "four strings");

        // Mails to somebody are no toy either.
        for (var i = 0; i < 5; i++)
            await Ask(stranger, nameof(Accounts.SendPasswordResetAsync));
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.SendPasswordResetAsync)));

        // Nor is it to find out who has an account, or to make many.
        for (var i = 0; i < 200; i++)
            if (await Xunit.Record.ExceptionAsync(() => Ask(stranger, nameof(Accounts.ProvidersOfAsync))) is not null)
                break;
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.ProvidersOfAsync)));
        await Fails(CloudError.TooManyTries, Ask(stranger, nameof(Accounts.CreateUserAsync), "four strings"));
        await Ask(home, nameof(Accounts.ProvidersOfAsync));

        Task<object?> Ask(Caller caller, string call, string? password = null) => cloud.AnswerAsync(
            caller, call, new(CallData.Of(("email", "noa@example.org"), ("password", password))));
    }

    [Fact]
    public async Task WhoeverMakesOneAccountAfterAnotherHasToWaitAndNobodyElseDoes()
    {
        SteppedTime time = new();
        using var cloud = Begin(
            new(CloudFile, Folder) { ComputersOfPlace = 1, LargestDay = 1_000_000, Time = time });
        var made = 0;
        while (made < 1000 && await Xunit.Record.ExceptionAsync(() => SignUp("10.0.0.2")) is null)
            made++;
        Assert.InRange(made, 50, 200);
        await SignUp("10.0.0.1");
        time.Now += TimeSpan.FromDays(1);
        await SignUp("10.0.0.2");

        Task<object?> SignUp(string address) => cloud.AnswerAsync(
            From(address), nameof(Accounts.SignInAnonymouslyAsync), new(null));
    }

    [Fact]
    public async Task NobodyLeavesEverMoreTasksForLater()
    {
        using var cloud = Begin(new(CloudFile, Folder) { LargestDay = 200_000_000 });
        var stranger = From("10.0.0.2");
        await cloud.AnswerAsync(stranger, nameof(Accounts.SignInAnonymouslyAsync), new(null));
        var left = 0;
        while (left < 10_000 && await Xunit.Record.ExceptionAsync(() => Leave(left)) is null)
            left++;
        Assert.InRange(left, 1000, 5000);

        async Task Leave(int task)
        {
            var value = CallData.Of(("uid", stranger.Uid), ("date", "2099-01-01"));
            CallData call = new(CallData.Of(("writes", NodeWrite.ToData([new(["queue-v1", $"{task}"], value)]))));
            await await cloud.RunAsync(() => cloud.AnswerAsync(stranger, "default/write", call));
        }
    }

    [Fact]
    public async Task NobodyFillsWhatEverybodyLooksThrough()
    {
        using var cloud = Begin(new(CloudFile, Folder) { LargestDay = 200_000_000 });
        var stranger = From("10.0.0.2");
        await cloud.AnswerAsync(stranger, nameof(Accounts.SignInAnonymouslyAsync), new(null));
        var heap = Tree.Normalise(Enumerable.Range(0, 1000).ToDictionary(static i => $"{i}", static object? (i) => i));
        Assert.InRange(await Fill("common"), 5, 50);
        Assert.Equal(100, await Fill($"v1/users/{stranger.Uid}"));

        async Task<int> Fill(string place)
        {
            var written = 0;
            while (written < 100 && await Xunit.Record.ExceptionAsync(() => Write($"{place}/{written}")) is null)
                written++;
            return written;
        }

        async Task Write(string path)
        {
            CallData call = new(CallData.Of(("writes", NodeWrite.ToData([new(NodePath.Split(path), heap)]))));
            await await cloud.RunAsync(() => cloud.AnswerAsync(stranger, "default/write", call));
        }
    }

    private static CloudCore Begin(CloudOptions options)
    {
        CloudThread thread = new();
        thread.Start();
        return CloudCore.Begin(Backend.CloudFile.Open(options.Place, out _), options, thread);
    }

    private Caller From(string address) => new(new Outbox(Path.Combine(Folder, "outbox"))) { Address = address };
}
