namespace Orvo.UI.Visual;

/// <summary>Raises an event when it is called, so that many can listen in one place.</summary>
public sealed class BroadcastEvent : Component
{
    public SceneEvent Destination { get; init; } = new();

    public void Send() => Destination.Raise();
}

public class BroadcastEvent<T> : Component
{
    public SceneEvent<T> Destination { get; init; } = new();

    public void Send(T value) => Destination.Raise(value);
}

public sealed class BroadcastEventWithFloat : BroadcastEvent<float>;

public sealed class BroadcastEventWithInt : BroadcastEvent<int>;

public sealed class BroadcastEventWithString : BroadcastEvent<string>;
