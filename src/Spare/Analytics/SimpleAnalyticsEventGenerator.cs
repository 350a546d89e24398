using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>An event of the scene that passes on one for the analytics.</summary>
public class EngineEventWithAnalyticsEvent : SceneEvent<ITypedEvent>;

/// <summary>Creates an event from a control's text, which others send.</summary>
public sealed class SimpleAnalyticsEventGenerator : BasicBehaviour
{
    public EngineEventWithAnalyticsEvent OnSendEvent { get; init; } = new();

    public void SendEvent() => OnSendEvent.Raise(new TriggerEvent());

    public void SendEvent<T>(T value) => OnSendEvent.Raise(new ValueEvent<T> { Value = value });

    public void SendEvent<T>(T value, string context) =>
        OnSendEvent.Raise(new ValueContextEvent<T> { Value = value, Context = context });

    // Trigger does the same as SendEvent, for controls, which can't call generic methods.
    public void Trigger() => SendEvent();

    public void Trigger(int value) => SendEvent(value);

    public void Trigger(float value) => SendEvent(value);

    public void Trigger(bool value) => SendEvent(value);

    public void Trigger(string value) => SendEvent<string>(value);

    public void Trigger(string value, string context) => SendEvent<string>(value, context);
}
