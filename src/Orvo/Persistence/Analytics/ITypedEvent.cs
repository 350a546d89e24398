namespace Orvo.Remoting.Analytics;

/// <summary>An event whose type gives its name, and whose public fields are its parameters.</summary>
public interface ITypedEvent;

/// <summary>A field value that converts itself to the form in which it is sent.</summary>
public interface ITypedEventCustomParameter
{
    object? Serialize();
}
