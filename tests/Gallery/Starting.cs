namespace Gallery;

/// <summary>Runs an action when its object has woken.</summary>
internal sealed class Starting : Behaviour
{
    public required Action Begin { get; init; }

    protected override void StartStep() => Begin();
}
