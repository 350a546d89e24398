namespace Orvo.Remoting.Analytics;

/// <summary>A record whose type is an event's name and whose public fields are its parameters.</summary>
public interface ITypedEvent;

/// <summary>A field value that says itself how it is sent.</summary>
public interface ITypedEventCustomParameter
{
    object? Serialize();
}
