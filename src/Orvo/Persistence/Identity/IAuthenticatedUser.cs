namespace Modules.Init;

using Orvo.Core;

/// <summary>The signed-in user, or null.</summary>
public interface IAuthenticatedUser : IObservable<IUserIdentity?>
{
    Task SetDisplayNameAsync(string newName);
}
