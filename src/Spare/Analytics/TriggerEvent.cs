namespace Orvo.Remoting.Analytics;

/// <summary>Something has happened; what it is called is decided by who hears of it.</summary>
[AbstractEvent(AbstractEventKind.BaseClass)]
public class TriggerEvent : ITypedEvent;

public interface IValueEvent : ITypedEvent
{
    object? GetValue();
}

[AbstractEvent(AbstractEventKind.BaseClass)]
public class ValueEvent<T> : TriggerEvent, IValueEvent
{
    public T? Value;

    public object? GetValue() => Value;
}

[AbstractEvent(AbstractEventKind.BaseClass)]
public class ValueContextEvent<T> : ValueEvent<T>
{
    public string? Context;
}
