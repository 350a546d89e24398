namespace Modules.Init;

/// Is given its value by the cloud at every sign-in and sign-out.
public sealed class AuthenticatedUser : Observable<IUserIdentity?>, IAuthenticatedUser
{
    public Task SetDisplayNameAsync(string newName)
    {
        Value = new UserIdentity { Uid = Value?.Uid, Email = Value?.Email, DisplayName = newName };
        return Task.CompletedTask;
    }
}
