using Backend;

namespace Ostra.Cloud.Firebase;

using Promise = Orvo.Core.Promise;

/// <summary>A way to sign in.</summary>
public interface ILoginCredentials
{
    EmailCredential GetFirebaseLoginCredential();
}

public interface IUsernamePasswordCredentials : ILoginCredentials
{
    string Username { get; }

    string Password { get; }
}

public interface IGoogleCredentials : ILoginCredentials
{
    string? IdToken { get; }

    string? AccessToken { get; }
}

public interface IAppleCredentials : ILoginCredentials
{
    string? Token { get; }

    string? Nonce { get; }
}

/// <summary>Signs up without anything to sign in with again.</summary>
public interface IAnonymousSignupCredentials : ILoginCredentials;

/// <summary>The account exists already; it can be entered with the new credential.</summary>
public sealed class CredentialsInUseException(ILoginCredentials? newCredential) : Exception
{
    public ILoginCredentials? NewCredential => newCredential;
}

/// <summary>All that can be done with accounts. Promises settle on the main thread.</summary>
public interface IAuthenticationService
{
    Promise<IUserIdentity?> Authenticate(string? uid, bool forceAuthenticateAgain);

    Promise<IUserIdentity?> LinkCredentials(ILoginCredentials creds);

    Promise<IUserIdentity?> SignUp(ILoginCredentials credentials);

    Promise<IUserIdentity?> SignIn(ILoginCredentials credentials);

    Promise<IUserIdentity?> SignInWithToken(string token);

    Promise<IUserIdentity?> ReAuthenticate(ILoginCredentials credentials);

    Promise<IUserIdentity?> SignOut(bool switchToAnonymous);

    Promise<IUserIdentity?> UpdateEmail(string email);

    Promise DeleteAccount();

    Promise SendPasswordResetEmail(string email);

    /// <summary>For whoever knows the present one.</summary>
    Promise ChangePassword(IUsernamePasswordCredentials present, string password);

    /// <summary>For whoever has the code of a reset mail.</summary>
    Promise ResetPassword(string code, string password);
}
