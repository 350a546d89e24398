namespace Gallery;

/// <summary>Runs an action when its object has woken.</summary>
internal sealed class StartAction : Behaviour
{
    public required Action OnStart { get; init; }

    protected override void StartStep() => OnStart();
}
