namespace Orvo.UI.Visual;

/// <summary>Passes a call from a template on to all listeners of its event.</summary>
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
