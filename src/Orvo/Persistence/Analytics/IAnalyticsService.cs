namespace Orvo.Remoting.Analytics;

/// <summary>Receives the learner's identity at each sign-in, and null at each sign-out.</summary>
public interface IUserIdentityListener
{
    void OnUserIdentityChanged(IUserIdentity? identity);
}

/// <summary>An analytics service, which gets each call with the time at which it was made.</summary>
public interface IAnalyticsService : IUserIdentityListener
{
    void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp);
    void View(string name, DateTime timestamp);
    void Subview(string name, DateTime timestamp);
    void SetSuperParameter(string name, object? value, DateTime timestamp);
    void SetProperty(string name, object? value, DateTime timestamp);
}
