namespace Orvo.Remoting.Analytics;

/// <summary>An event whose name is decided by its receiver.</summary>
[AbstractEvent(AbstractEventKind.BaseClass)]
public class TriggerEvent : ITypedEvent;

/// <summary>An event with a value of any type.</summary>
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

/// <summary>An event with a value, and with the place where it was triggered.</summary>
[AbstractEvent(AbstractEventKind.BaseClass)]
public class ValueContextEvent<T> : ValueEvent<T>
{
    public string? Context;
}
