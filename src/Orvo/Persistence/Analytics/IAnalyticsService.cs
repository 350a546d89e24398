namespace Orvo.Remoting.Analytics;

public interface IUserIdentityListener
{
    void OnUserIdentityChanged(IUserIdentity? identity);
}

/// <summary>One of the services that hear every call, with the time at which it was made.</summary>
public interface IAnalyticsService : IUserIdentityListener
{
    void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp);
    void View(string name, DateTime timestamp);
    void Subview(string name, DateTime timestamp);
    void SetSuperParameter(string name, object? value, DateTime timestamp);
    void SetProperty(string name, object? value, DateTime timestamp);
}
