using Backend;

namespace Ostra.Cloud.Firebase;

using Promise = Orvo.Core.Promise;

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

/// <summary>Creates an account without credentials.</summary>
public interface IAnonymousSignupCredentials : ILoginCredentials;

/// <summary>Thrown if the account exists already. The new credential may open it.</summary>
public sealed class CredentialsInUseException(ILoginCredentials? newCredential) : Exception
{
    public ILoginCredentials? NewCredential => newCredential;
}

/// <summary>Creates, opens and changes accounts. Promises settle on the main thread.</summary>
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

    /// <summary>Changes the password of a learner who knows the current one.</summary>
    Promise ChangePassword(IUsernamePasswordCredentials currentCredentials, string password);

    /// <summary>Sets a new password with the code from a reset mail.</summary>
    Promise ResetPassword(string code, string password);
}
