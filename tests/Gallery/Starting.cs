namespace Gallery;

/// For parts that want to be awake before they are told anything.
internal sealed class Starting : Behaviour
{
    public required Action Begin { get; init; }

    protected override void StartStep() => Begin();
}
