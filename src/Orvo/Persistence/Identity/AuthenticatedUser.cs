namespace Modules.Init;

/// <summary>The signed-in user. Set at every sign-in, and to null at every sign-out.</summary>
public sealed class AuthenticatedUser : Observable<IUserIdentity?>, IAuthenticatedUser
{
    /// <summary>The function that stores a new name in the account. If null, the name only lasts until the app is
    /// closed.</summary>
    public Func<string, Task>? Rename { get; init; }

    public async Task SetDisplayNameAsync(string newName)
    {
        var uid = Value?.Uid;
        if (Rename is not null)
            await Rename(newName);
        // Somebody else may have signed in meanwhile.
        if (Value?.Uid == uid)
            Value = new UserIdentity { Uid = uid, Email = Value?.Email, DisplayName = newName };
    }
}
