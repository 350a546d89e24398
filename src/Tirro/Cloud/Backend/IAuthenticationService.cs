using Backend;

namespace Ostra.Cloud.Firebase;

using Promise = Orvo.Core.Promise;

/// A way to sign in.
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

/// Signs up without anything to sign in with again.
public interface IAnonymousSignupCredentials : ILoginCredentials;

/// The account exists already; it can be entered with the new credential.
public sealed class CredentialsInUseException(ILoginCredentials? newCredential) : Exception
{
    public ILoginCredentials? NewCredential => newCredential;
}

/// All that can be done with accounts. Promises settle on the main thread.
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

    /// For whoever knows the present one.
    Promise ChangePassword(IUsernamePasswordCredentials present, string password);

    /// For whoever has the code of a reset mail.
    Promise ResetPassword(string code, string password);
}
