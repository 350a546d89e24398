namespace Orvo.Remoting.Analytics;

public interface IAnalytics
{
    void Track(string name, Dictionary<string, object?> parameters);
    void View(string name);
    void Subview(string name);
    void SetSuperParameter(string name, object? value);
    void SetProperty(string name, object? value);
}
