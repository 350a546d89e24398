namespace Modules.Init;

/// <summary>Is given its value by the cloud at every sign-in and sign-out.</summary>
public sealed class AuthenticatedUser : Observable<IUserIdentity?>, IAuthenticatedUser
{
    /// <summary>Where the name is kept. Without such a place it counts for this run.</summary>
    public Func<string, Task>? Rename { get; init; }

    public async Task SetDisplayNameAsync(string newName)
    {
        if (Rename is not null)
            await Rename(newName);
        Value = new UserIdentity { Uid = Value?.Uid, Email = Value?.Email, DisplayName = newName };
    }
}
