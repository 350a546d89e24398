namespace Orvo.Remoting.Analytics;

/// A record whose type is an event's name and whose public fields are its parameters.
public interface ITypedEvent;

/// A field value that says itself how it is sent.
public interface ITypedEventCustomParameter
{
    object? Serialize();
}
