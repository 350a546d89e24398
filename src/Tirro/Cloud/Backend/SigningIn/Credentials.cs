using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>The email address and the password that a learner has typed.</summary>
public sealed class EmailCredentials(string? username, string? password) : IUsernamePasswordCredentials
{
    public string Username => username ?? "";

    public string Password => password ?? "";

    public EmailCredential GetFirebaseLoginCredential() => new(Username, Password);

    public override string ToString() =>
        CredentialText.Describe((nameof(Username), Username, false), (nameof(Password), Password, true));
}

/// <summary>The tokens of a Google account. Our cloud refuses them.</summary>
public sealed class GoogleCredential(string? idToken, string? accessToken) : IGoogleCredentials
{
    public string? IdToken => idToken;

    public string? AccessToken => accessToken;

    public EmailCredential GetFirebaseLoginCredential() => throw CredentialText.Unsupported("google.com");

    public override string ToString() =>
        CredentialText.Describe((nameof(IdToken), IdToken, true), (nameof(AccessToken), AccessToken, true));
}

/// <summary>The tokens of an Apple account. Our cloud refuses them.</summary>
public sealed class AppleCredential(string? token, string? nonce, string? authCode) : IAppleCredentials
{
    public string? Token => token;

    public string? Nonce => nonce;

    public string? AuthCode => authCode;

    public EmailCredential GetFirebaseLoginCredential() => throw CredentialText.Unsupported("apple.com");

    public override string ToString() =>
        CredentialText.Describe((nameof(Token), Token, true), (nameof(Nonce), Nonce, true));
}

/// <summary>Stands for a learner who begins without an email address and a password.</summary>
public sealed class AnonymousSignupCredentials : IAnonymousSignupCredentials
{
    /// <summary>Throws, since an anonymous account has nothing to sign in with.</summary>
    public EmailCredential GetFirebaseLoginCredential() => throw new NotImplementedException();
}

/// <summary>Creates texts about credentials for the log, and the error for those that our cloud doesn't
/// support.</summary>
file static class CredentialText
{
    /// <summary>Lists the fields as JSON, with stars in place of secrets.</summary>
    public static string Describe(params ReadOnlySpan<(string Name, string? Value, bool IsSecret)> fields)
    {
        var json = JsonNode.Object();
        foreach (var (name, value, isSecret) in fields)
            json[name] = isSecret && !string.IsNullOrEmpty(value) ? "***" : value ?? "";
        return json.ToJson();
    }

    /// <summary>Creates the error for credentials of other companies, which our cloud can't check.</summary>
    public static CloudException Unsupported(string provider) =>
        new(CloudError.PermissionDenied, $"access_denied: the cloud can't check accounts of {provider}.");
}
