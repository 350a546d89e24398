namespace Tirro.Tuner;

/// <summary>How many cards stand side by side, and how large they are.</summary>
public readonly record struct CardGroupSettings(Vector2 CellSize, int ConstraintCount);

/// <summary>Arranges the cards of the tunings for an upright and for a wide screen.</summary>
public sealed class UkuleleSettingsLandscapeHelper : LifecycleBehaviour
{
    public required GridGroup Grid { get; init; }

    public required CardGroupSettings Portrait { get; init; }

    public required CardGroupSettings Landscape { get; init; }

    protected override void StartStep() => SubscribeWhileEnabled(LayoutManager.Instance?.Orientation, _ => Refresh());

    private void Refresh()
    {
        var settings = LayoutManager.IsPortrait ? Portrait : Landscape;
        Grid.Columns = settings.ConstraintCount;
        Grid.CellSize = settings.CellSize;
    }
}
