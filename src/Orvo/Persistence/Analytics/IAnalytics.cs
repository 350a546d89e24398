namespace Orvo.Remoting.Analytics;

/// <summary>Where all analytics calls go.</summary>
public interface IAnalytics
{
    void Track(string name, Dictionary<string, object?> parameters);
    void View(string name);
    void Subview(string name);
    void SetSuperParameter(string name, object? value);
    void SetProperty(string name, object? value);
}
