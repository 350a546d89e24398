using Backend;
using Modules.Init;
using Orvo.Core.Utility;
using Ostra.Cloud.Firebase;
using Tirro.Shell;

namespace Tirro.Accounts;

/// <summary>All operations on the learner's account. They run one after the other, and raise <see cref="OnError"/>
/// instead of throwing.</summary>
public class AuthenticationViewModel : ViewModelComponent<AuthenticationState>
{
    /// <summary>The time in which the page shows that it is busy, before the provider's window covers it.</summary>
    private static readonly TimeSpan DelayBeforeWindow = TimeSpan.FromMilliseconds(100);

    private Promise<IAuthenticationService>? _authService;

    public SceneEvent<bool> OnPendingOperation { get; } = new();
    public SceneEvent<AuthenticationFlow> OnAuthenticationFlow { get; } = new();
    public SceneEvent<AuthenticationPhase> OnAuthenticationPhase { get; } = new();
    public SceneEvent<IUserIdentity?> OnUserIdentity { get; } = new();

    /// <summary>Raised with the typed email address whenever it changes.</summary>
    public SceneEvent<string?> OnLoginUserName { get; } = new();

    /// <summary>Raised with the password. Listeners must not store it.</summary>
    public SceneEvent<string?> OnLoginPassword { get; } = new();

    public SceneEvent<Exception> OnError { get; } = new();

    /// <summary>Raised with the email address, which an anonymous account doesn't have.</summary>
    public SceneEvent<string?> OnSignupSuccess { get; } = new();

    /// <summary>Raised with the email address.</summary>
    public SceneEvent<string?> OnLoginSuccess { get; } = new();

    /// <summary>Raised with the uid when the password was right.</summary>
    public SceneEvent<string?> OnReauthenticateSuccess { get; } = new();

    /// <summary>Raised with the uid of the anonymous account that follows, or null.</summary>
    public SceneEvent<string?> OnLogoutSuccess { get; } = new();
    public SceneEvent<string> OnPasswordResetEmailSent { get; } = new();

    /// <summary>Raised with the email address of the account.</summary>
    public SceneEvent<string?> OnEmailChangeSuccess { get; } = new();

    /// <summary>Raised after <see cref="OnSignupSuccess"/> if an anonymous account has got an email address.</summary>
    public SceneEvent OnCredentialsLinkedToAnonymousAccount { get; } = new();
    public SceneEvent OnAccountDeleted { get; } = new();
    public SceneEvent OnPasswordChanged { get; } = new();

    /// <summary>Whether an anonymous account is created after a log-out.</summary>
    public bool LogOutCreatesNewAnonAccount { get; init; } = true;

    /// <summary>Whether the anonymous account that follows a log-out is remembered on this device, so that the next
    /// start signs it in.</summary>
    public bool CreateDeviceTokenOnLogout { get; init; }

    /// <summary>The typed email address.</summary>
    public string? Username
    {
        get => Value.Username;
        set => Swap(state => state with { Username = value });
    }

    /// <summary>The typed password. It is kept until an operation succeeds, so that the learner can try
    /// again.</summary>
    public string? Password
    {
        get => Value.Password;
        set => Swap(state => state with { Password = value });
    }

    public AuthenticationPhase Phase => Value.Phase;

    public AuthenticationFlow Flow => Value.Flow;

    public string? ErrorMessage => Value.Error?.Message;

    public void SignUpAnonymous() => SignUpAnonymousAsync().LogErrors();

    /// <summary>Signs in without an email address.</summary>
    /// <param name="showErrors">Whether the learner is told if it fails.</param>
    /// <param name="uid">The uid of an earlier anonymous account, or null for a new one.</param>
    public Task SignUpAnonymousAsync(bool showErrors = true, string? uid = null) =>
        PerformAsynchronousOperation(AuthenticationPhase.SignUp, AuthenticationFlow.Anonymous, async service =>
        {
            var identity = await service.Authenticate(uid ?? UniqueIdentifier.Generate(), true);
            await StoreTokenOnDevice(identity);
            Username = null;
            OnSignupSuccess.Raise(identity?.Email);
        }, showErrors);

    public void LogInWithUsernameAndPassword() => LogIn(Username ?? "", Password ?? "");

    public void LogIn(string email, string password) => LogInAsync(email, password).LogErrors();

    /// <summary>Logs in to an earlier account.</summary>
    /// <param name="keepsProgress">Whether what the learner has done here without the account is added to it, instead
    /// of being left behind.</param>
    public Task LogInAsync(string email, string password, bool keepsProgress = false) =>
        PerformAsynchronousOperation(AuthenticationPhase.Login, AuthenticationFlow.EmailPassword, async service =>
        {
            Swap(state => state with { Username = email, Password = password });
            var logic = TirroLogic.Instance;
            logic?.IsLoggingIn = true;
            logic?.Sync.KeepProgress(keepsProgress);
            try
            {
                await LogIn(service, new EmailCredentials(email, password));
            }
            finally
            {
                logic?.IsLoggingIn = false;
                logic?.Sync.DeleteKeptProgress().LogErrors();
            }
        });

    public void SignUpWithUsernameAndPassword() => SignUp(Username ?? "", Password ?? "");

    public void SignUp(string email, string password) => SignUpAsync(email, password).LogErrors();

    public Task SignUpAsync(string email, string password) => PerformAsynchronousOperation(
        AuthenticationPhase.SignUp, AuthenticationFlow.EmailPassword,
        service => SignInWithCredential(service, new EmailCredentials(email, password)));

    public void SignInWithGoogle() => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.Google,
        async service => await SignInWithCredential(service, await GetGoogleCredentials())).LogErrors();

    public void SignInWithApple() => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.Apple,
        async service => await SignInWithCredential(service, await GetAppleCredentials())).LogErrors();

    public void ReauthenticateEmail(string email, string password) =>
        ReauthenticateEmailAsync(email, password).LogErrors();

    public Task ReauthenticateEmailAsync(string email, string password) => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.EmailPassword,
        service => ReauthenticateWithCredential(service, new EmailCredentials(email, password)));

    public Task ReauthenticateWithGoogleAsync() => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.Google,
        async service => await ReauthenticateWithCredential(service, await GetGoogleCredentials()));

    public Task ReauthenticateWithAppleAsync() => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.Apple,
        async service => await ReauthenticateWithCredential(service, await GetAppleCredentials()));

    /// <summary>Signs in by uid, for support. No control may offer it.</summary>
    public void LogInWihtUid(string uid) => LogInWithUidAsync(uid).LogErrors();

    public Task LogInWithUidAsync(string uid) => PerformAsynchronousOperation(
        AuthenticationPhase.Login, AuthenticationFlow.Anonymous,
        async service => OnLoginSuccess.Raise((await service.Authenticate(uid, false))?.Email));

    public void SendPasswordResetEmail() => SendPasswordResetEmail(Username ?? "");

    public void SendPasswordResetEmail(string email) => SendPasswordResetEmailAsync(email).LogErrors();

    public Task SendPasswordResetEmailAsync(string email) =>
        PerformAsynchronousOperation(
            AuthenticationPhase.ForgotPassword, AuthenticationFlow.EmailPassword, async service =>
            {
                await service.SendPasswordResetEmail(email);
                OnPasswordResetEmailSent.Raise(email);
            });

    public Task UpdateEmailAsync(string email) => PerformAsynchronousOperation(
        AuthenticationPhase.UpdateEmail, AuthenticationFlow.EmailPassword,
        async service => OnEmailChangeSuccess.Raise((await service.UpdateEmail(email))?.Email));

    public Task ChangePasswordAsync(string email, string password, string newPassword) =>
        PerformAsynchronousOperation(AuthenticationPhase.Login, AuthenticationFlow.EmailPassword, async service =>
        {
            await service.ChangePassword(new EmailCredentials(email, password), newPassword);
            OnPasswordChanged.Raise();
        });

    /// <summary>Sets a new password with the code from a reset mail.</summary>
    public Task ResetPasswordAsync(string code, string newPassword) =>
        // This isn't ForgotPassword, during which the form says that it sends a link.
        PerformAsynchronousOperation(AuthenticationPhase.None, AuthenticationFlow.EmailPassword, async service =>
        {
            await service.ResetPassword(code, newPassword);
            OnPasswordChanged.Raise();
        });

    public void LogOut() => LogOutAsync().LogErrors();

    /// <summary>Logs out, so that the next start doesn't sign in to the account either.</summary>
    public Task LogOutAsync() =>
        PerformAsynchronousOperation(AuthenticationPhase.LogOut, AuthenticationFlow.Anonymous, async service =>
        {
            // The next learner must not get what this one has taken along.
            TirroLogic.Instance?.Sync.KeepProgress(false);
            var identity = await service.SignOut(LogOutCreatesNewAnonAccount);
            Username = null;
            await StoreTokenOnDevice(CreateDeviceTokenOnLogout ? identity : null);
            OnLogoutSuccess.Raise(identity?.Uid);
        });

    public void DeleteAccount() =>
        PerformAsynchronousOperation(AuthenticationPhase.DeleteAccount, AuthenticationFlow.Anonymous, async service =>
        {
            await service.DeleteAccount();
            Username = null;
            await StoreTokenOnDevice(null);
            OnAccountDeleted.Raise();
        }).LogErrors();

    public void EraseDeviceAuthenticationToken() => StoreTokenOnDevice(null).LogErrors();

    protected override AuthenticationState GetDefaultValue() =>
        new(null, null, null, null, AuthenticationPhase.None, AuthenticationFlow.Anonymous, Pending: false);

    protected override void StartStep()
    {
        base.StartStep();
        _authService = ServiceManager.DependOn<IAuthenticationService>(GetType());
        SubscribeToUser().LogErrors();
        RaiseOnChange(static state => state.Pending, OnPendingOperation);
        RaiseOnChange(static state => state.Phase, OnAuthenticationPhase);
        RaiseOnChange(static state => state.Flow, OnAuthenticationFlow);
        RaiseOnChange(static state => state.Username, OnLoginUserName);
        RaiseOnChange(static state => state.Password, OnLoginPassword);
        RaiseOnChange(static state => state.CurrentIdentity, OnUserIdentity);
    }

    private async Task SubscribeToUser()
    {
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(GetType());
        SubscribeUntilDestroy(user, identity => Swap(state => state.WithIdentity(identity)));
    }

    private void RaiseOnChange<T>(Func<AuthenticationState, T> selector, SceneEvent<T> raised) =>
        SubscribeUntilDestroy((Observable ?? this).Cursor(selector), raised.Raise);

    /// <summary>Runs an operation once all earlier ones have ended.</summary>
    private async Task PerformAsynchronousOperation(
        AuthenticationPhase phase, AuthenticationFlow flow, Func<IAuthenticationService, Task> operation,
        bool showErrors = true)
    {
        while (Value.Pending)
            await Observable.WaitFor(static state => !state.Pending);
        Swap(state => state with { Error = null, Pending = true, Phase = phase, Flow = flow });
        try
        {
            _authService ??= ServiceManager.DependOn<IAuthenticationService>(GetType());
            await operation(await _authService);
            Password = null;
        }
        catch (Exception error)
        {
            Swap(state => state with { Phase = AuthenticationPhase.Error, Error = error });
            // Expected errors, such as a wrong password, are only shown to the learner.
            if (error is not CloudException)
                Log.Error(error.ToString());
            if (showErrors)
                OnError.Raise(error);
        }
        finally
        {
            Swap(static state => state with { Pending = false });
        }
    }

    /// <summary>Signs in to an existing account, and waits for its progress.</summary>
    private async Task LogIn(IAuthenticationService service, ILoginCredentials credentials)
    {
        var identity = await service.SignIn(credentials);
        // The anonymous account that was here before isn't signed in again.
        await StoreTokenOnDevice(null);
        await ProgressNotices.WaitForProfile();
        OnLoginSuccess.Raise(identity?.Email);
    }

    /// <summary>Signs up. An anonymous account is linked to the credentials, and keeps its progress.</summary>
    private async Task SignInWithCredential(IAuthenticationService service, ILoginCredentials credentials)
    {
        var anonymous = Value.AnonymousUid;
        try
        {
            if (anonymous is not null)
                await service.Authenticate(anonymous, true);
            var identity = await (anonymous is null
                ? service.SignUp(credentials)
                : service.LinkCredentials(credentials));
            OnSignupSuccess.Raise(identity?.Email);
            if (anonymous is not null)
                OnCredentialsLinkedToAnonymousAccount.Raise();
        }
        catch (CredentialsInUseException error)
        {
            Log.Message(
                $"[Authentication] Signing in instead ({error.NewCredential}) because of '{error.Message}'");
            await LogIn(service, error.NewCredential ?? credentials);
        }
    }

    private async Task ReauthenticateWithCredential(IAuthenticationService service, ILoginCredentials credentials)
    {
        IUserIdentity? identity;
        try
        {
            identity = await service.ReAuthenticate(credentials);
        }
        catch (CredentialsInUseException error)
        {
            Log.Message(
                $"[ReAuthentication] Reauthentcating instead ({error.NewCredential}) because of '{error.Message}'");
            identity = await service.ReAuthenticate(error.NewCredential ?? credentials);
        }

        OnReauthenticateSuccess.Raise(identity?.Uid);
    }

    private static async Task<GoogleCredential> GetGoogleCredentials()
    {
        var configuration = await ServiceManager.Get<IGoogleSignInConfiguration>();
        await Task.Delay(DelayBeforeWindow, Stage.Running.Clock.Provider);
        var account = await GoogleSignInPlugin.SignIn(configuration.WebClientId);
        return new(account.Token, null);
    }

    private static async Task<AppleCredential> GetAppleCredentials()
    {
        var account = await AppleSignInPlugin.SignIn();
        return new(account.Token, account.Nonce, account.AuthCode);
    }

    /// <summary>Stores the account that the next start signs in; null deletes it.</summary>
    private static async Task StoreTokenOnDevice(IUserIdentity? identity)
    {
        var device = await ServiceManager.Get<AuthenticatedDevice>();
        if (identity?.Uid is { Length: > 0 } uid)
            device.SaveIdentity(uid, version: 1);
        else
            device.DeleteIdentity();
    }
}
