namespace Modules.Init;

/// <summary>The signed-in user, which the cloud sets at every sign-in and sign-out.</summary>
public sealed class AuthenticatedUser : Observable<IUserIdentity?>, IAuthenticatedUser
{
    /// <summary>Stores a new name. If null, the name only lasts for this run.</summary>
    public Func<string, Task>? Rename { get; init; }

    public async Task SetDisplayNameAsync(string newName)
    {
        if (Rename is not null)
            await Rename(newName);
        Value = new UserIdentity { Uid = Value?.Uid, Email = Value?.Email, DisplayName = newName };
    }
}
