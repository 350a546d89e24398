using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>An address and a password.</summary>
public sealed class EmailCredentials(string? username, string? password) : IUsernamePasswordCredentials
{
    public string Username => username ?? "";

    public string Password => password ?? "";

    public EmailCredential GetFirebaseLoginCredential() => new(Username, Password);

    public override string ToString() =>
        MaskedText.Describe((nameof(Username), Username, false), (nameof(Password), Password, true));
}

/// <summary>What somebody gets who has signed in with Google.</summary>
public sealed class GoogleCredential(string? idToken, string? accessToken) : IGoogleCredentials
{
    public string? IdToken => idToken;

    public string? AccessToken => accessToken;

    public EmailCredential GetFirebaseLoginCredential() => throw MaskedText.Unknown("google.com");

    public override string ToString() =>
        MaskedText.Describe((nameof(IdToken), IdToken, true), (nameof(AccessToken), AccessToken, true));
}

/// <summary>What somebody gets who has signed in with Apple.</summary>
public sealed class AppleCredential(string? token, string? nonce, string? authCode) : IAppleCredentials
{
    public string? Token => token;

    public string? Nonce => nonce;

    public string? AuthCode => authCode;

    public EmailCredential GetFirebaseLoginCredential() => throw MaskedText.Unknown("apple.com");

    public override string ToString() =>
        MaskedText.Describe((nameof(Token), Token, true), (nameof(Nonce), Nonce, true));
}

public sealed class AnonymousSignupCredentials : IAnonymousSignupCredentials
{
    /// <summary>Nobody asks: who signs up without a name has nothing to sign in with.</summary>
    public EmailCredential GetFirebaseLoginCredential() => throw new NotImplementedException();
}

/// <summary>The text form of credentials, which may end up in a log.</summary>
file static class MaskedText
{
    public static string Describe(params ReadOnlySpan<(string Name, string? Value, bool IsSecret)> fields)
    {
        var json = JsonNode.Object();
        foreach (var (name, value, isSecret) in fields)
            json[name] = isSecret && !string.IsNullOrEmpty(value) ? "***" : value ?? "";
        return json.ToJson();
    }

    /// <summary>Our cloud has no way to ask another company whether a token is good, so it lets nobody in with
    /// one.</summary>
    public static CloudException Unknown(string provider) =>
        new(CloudError.PermissionDenied, $"access_denied: the cloud can't check accounts of {provider}.");
}
