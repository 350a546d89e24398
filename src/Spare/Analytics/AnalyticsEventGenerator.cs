using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>Sends one kind of event whenever a control triggers it.</summary>
public abstract class AnalyticsEventGeneratorComponent : EventGeneratorBehaviour
{
    public required string EventType { get; init; }

    public abstract void Trigger();
}

/// <summary>Reads the parameters from the triggering event or from other objects, and sends them.</summary>
public abstract class AnalyticsEventGeneratorBase<T> : AnalyticsEventGeneratorComponent
    where T : class, ITypedEvent, new()
{
    public override void Trigger() => OnReceive(new T());

    /// <summary>Sends the event. If a parameter can't be read, the error is logged, and the event isn't sent.</summary>
    public void OnReceive(ITypedEvent? triggeredBy)
    {
        try
        {
            Analytics.Track(EventType, Serialize(triggeredBy));
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }
}

/// <summary>Sends events with a text, for example that of an input field.</summary>
public sealed class AnalyticsEventGenerator : AnalyticsEventGeneratorBase<ValueContextEvent<string>>
{
    public void Trigger(string value, string context) =>
        OnReceive(new ValueContextEvent<string> { Value = value, Context = context });

    // Other names for Trigger, under which controls can find it.
    public void TriggerWithString(string value) => OnReceive(new ValueContextEvent<string> { Value = value });

    public void TriggerWithStrings(string value, string context) => Trigger(value, context);
}

/// <summary>Sends events with an integer, for example a selected index.</summary>
public sealed class AnalyticsEventGeneratorFromInt : AnalyticsEventGeneratorBase<ValueContextEvent<int>>
{
    /// <summary>Sends the event. Parameters that a triggering event would provide are null.</summary>
    public override void Trigger() => OnReceive(null);

    public void Trigger(int value) => OnReceive(new ValueContextEvent<int> { Value = value });

    // Another name for Trigger.
    public void OnReceiveValue(int value) => Trigger(value);

    public void TriggerWithContext(string context) => OnReceive(new ValueContextEvent<int> { Context = context });
}
