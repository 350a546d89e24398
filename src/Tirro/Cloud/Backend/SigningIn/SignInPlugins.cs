namespace Ostra.Cloud.Firebase;

/// <summary>The account that a learner has chosen. Only the id and the token are set here.</summary>
public sealed class GoogleSignInAccount
{
    public string? Id { get; init; }

    public string? Token { get; init; }

    public string? Email { get; init; }

    public string? DisplayName { get; init; }

    public string? FamilyName { get; init; }

    public string? PhotoUrl { get; init; }
}

public readonly record struct AppleSignInAccount(string? Token, string? Nonce, string? AuthCode)
{
    public override string ToString() => nameof(AppleSignInAccount);
}

/// <summary>The sign-in windows of other companies. Null on computers that have none.</summary>
public sealed class SignInWindows
{
    /// <summary>Shows the window for the application's id, and returns an id and a token. Fails if the window is
    /// closed.</summary>
    public Func<string, Task<(string Id, string Token)>>? Google { get; set; }

    public Func<Task<AppleSignInAccount>>? Apple { get; set; }
}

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

public static class AppleSignInPlugin
{
    public static bool IsAvailable => Stage.GetState<SignInWindows>().Apple is not null;

    public static Task<AppleSignInAccount> SignIn() => Stage.GetState<SignInWindows>().Apple?.Invoke()
        ?? throw new NotSupportedException("You can't sign in with Apple on this computer.");
}

/// <summary>Signs in with a game centre, which no desktop has. Not used today.</summary>
public static class AppleGameCenterLoginCredentials
{
    public static bool IsAuthenticated => false;

    public static Task<ILoginCredentials> Authenticate() => Task.FromException<ILoginCredentials>(
        new NotSupportedException("There is no game centre on this computer."));
}
