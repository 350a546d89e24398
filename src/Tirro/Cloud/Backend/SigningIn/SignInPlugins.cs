namespace Ostra.Cloud.Firebase;

/// <summary>The Google account that a learner has chosen. Only the id and the token are set here.</summary>
public sealed class GoogleSignInAccount
{
    public string? Id { get; init; }

    public string? Token { get; init; }

    public string? Email { get; init; }

    public string? DisplayName { get; init; }

    public string? FamilyName { get; init; }

    public string? PhotoUrl { get; init; }
}

/// <summary>What Apple's sign-in window returns. ToString hides it, since texts may end up in a log.</summary>
public readonly record struct AppleSignInAccount(string? Token, string? Nonce, string? AuthCode)
{
    public override string ToString() => nameof(AppleSignInAccount);
}

/// <summary>Functions that show the sign-in windows of other companies. Each is null on computers without that
/// window.</summary>
public sealed class SignInWindows
{
    /// <summary>Shows the window for the application's id, and returns the account's id and a token. Fails if the
    /// learner closes the window.</summary>
    public Func<string, Task<(string Id, string Token)>>? Google { get; set; }

    public Func<Task<AppleSignInAccount>>? Apple { get; set; }
}

/// <summary>Signs in with a Google account, on computers that have Google's window.</summary>
public static class GoogleSignInPlugin
{
    public static bool IsAvailable => Stage.GetState<SignInWindows>().Google is not null;

    public static async Task<GoogleSignInAccount> SignIn(string clientId)
    {
        var window = Stage.GetState<SignInWindows>().Google
            ?? throw new NotSupportedException("You can't sign in with Google on this computer.");
        var (id, token) = await window(clientId);
        return new() { Id = id, Token = token };
    }
}

/// <summary>Signs in with an Apple account, on computers that have Apple's window.</summary>
public static class AppleSignInPlugin
{
    public static bool IsAvailable => Stage.GetState<SignInWindows>().Apple is not null;

    public static Task<AppleSignInAccount> SignIn() => Stage.GetState<SignInWindows>().Apple?.Invoke()
        ?? throw new NotSupportedException("You can't sign in with Apple on this computer.");
}

/// <summary>Signs in with a game centre. Always fails, since desktops have none.</summary>
public static class AppleGameCenterLoginCredentials
{
    public static bool IsAuthenticated => false;

    public static Task<ILoginCredentials> Authenticate() => Task.FromException<ILoginCredentials>(
        new NotSupportedException("There is no game centre on this computer."));
}
