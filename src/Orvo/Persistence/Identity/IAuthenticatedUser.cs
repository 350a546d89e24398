namespace Modules.Init;

using Orvo.Core;

/// Whoever is signed in; nobody in between.
public interface IAuthenticatedUser : IObservable<IUserIdentity?>
{
    Task SetDisplayNameAsync(string newName);
}
