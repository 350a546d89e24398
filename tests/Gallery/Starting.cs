namespace Gallery;

/// <summary>For parts that want to be awake before they are told anything.</summary>
internal sealed class Starting : Behaviour
{
    public required Action Begin { get; init; }

    protected override void StartStep() => Begin();
}
