namespace Modules.Init;

/// Is given its value by the cloud at every sign-in and sign-out.
public sealed class AuthenticatedUser : Observable<IUserIdentity?>, IAuthenticatedUser
{
    /// Where the name is kept. Without such a place it counts for this run.
    public Func<string, Task>? Rename { get; init; }

    public async Task SetDisplayNameAsync(string newName)
    {
        if (Rename is not null)
            await Rename(newName);
        Value = new UserIdentity { Uid = Value?.Uid, Email = Value?.Email, DisplayName = newName };
    }
}
