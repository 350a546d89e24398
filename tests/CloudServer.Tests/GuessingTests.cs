using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class GuessingTests : DevicesTest
{
    [Fact]
    public async Task AStrangerWhoGuessesWaitsAndTheLearnerDoesNot()
    {
        CloudThread thread = new();
        thread.Start();
        using var cloud = CloudCore.Begin(
            Backend.CloudFile.Open(CloudFile, out _), new CloudOptions(CloudFile, Folder), thread);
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

        Caller From(string address) => new(new Outbox(Path.Combine(Folder, "outbox"))) { Address = address };

        Task<object?> Ask(Caller caller, string call, string? password = null) => cloud.AnswerAsync(
            caller, call, new(CallData.Of(("email", "noa@example.org"), ("password", password))));
    }
}
