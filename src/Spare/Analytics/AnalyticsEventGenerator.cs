using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>Sends one kind of event whenever a control triggers it.</summary>
public abstract class AnalyticsEventGeneratorComponent : EventGeneratorBehaviour
{
    /// <summary>The event's name.</summary>
    public required string EventType { get; init; }

    public abstract void Trigger();
}

public abstract class AnalyticsEventGeneratorBase<T> : AnalyticsEventGeneratorComponent
    where T : class, ITypedEvent, new()
{
    public override void Trigger() => OnReceive(new T());

    /// <summary>A parameter that can't be read costs the event, and nothing else.</summary>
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

public sealed class AnalyticsEventGenerator : AnalyticsEventGeneratorBase<ValueContextEvent<string>>
{
    public void Trigger(string value, string context) =>
        OnReceive(new ValueContextEvent<string> { Value = value, Context = context });

    public void TriggerWithString(string value) => OnReceive(new ValueContextEvent<string> { Value = value });

    public void TriggerWithStrings(string value, string context) => Trigger(value, context);
}

public sealed class AnalyticsEventGeneratorFromInt : AnalyticsEventGeneratorBase<ValueContextEvent<int>>
{
    /// <summary>Whatever would be read from the event is missing.</summary>
    public override void Trigger() => OnReceive(null);

    public void Trigger(int value) => OnReceive(new ValueContextEvent<int> { Value = value });

    public void OnReceiveValue(int value) => Trigger(value);

    public void TriggerWithContext(string context) => OnReceive(new ValueContextEvent<int> { Context = context });
}
