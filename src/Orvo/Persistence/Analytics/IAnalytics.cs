namespace Orvo.Remoting.Analytics;

/// <summary>Receives the events of the application. <see cref="Analytics"/> passes them here.</summary>
public interface IAnalytics
{
    void Track(string name, Dictionary<string, object?> parameters);

    /// <summary>Reports that a page is shown.</summary>
    void View(string name);

    /// <summary>Reports that a part of the current page is shown.</summary>
    void Subview(string name);

    /// <summary>Sets a parameter of all later events.</summary>
    void SetSuperParameter(string name, object? value);

    /// <summary>Sets a property of the user.</summary>
    void SetProperty(string name, object? value);
}
