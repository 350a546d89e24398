namespace Tirro.UI;

/// <summary>Shows a strumming direction instead of a chord ball if a parameter of the current URL has one for the
/// chord: "C.U,G.D" is C up and G down.</summary>
public sealed class TirroChordBallAlterator : Behaviour
{
    private Dictionary<string, string> _directionsByChord = [];
    private string? _lastChordName;

    /// <summary>The name of the URL parameter with the strumming directions.</summary>
    public string ShowWhenUrlParameterMatches { get; init; } = "chord_alt";

    public required ChordBall ChordBall { get; init; }

    public required SceneObject MainContainer { get; init; }

    public required SceneObject AltContainer { get; init; }

    public required SceneObject UpObject { get; init; }

    public required SceneObject DownObject { get; init; }

    public void SetUrl(string? url)
    {
        var entries = Url.Parse(url).GetQueryFirstParameter(ShowWhenUrlParameterMatches) ?? "";
        _directionsByChord = entries.Split(',').Select(static entry => entry.Split('.'))
            .Where(static parts => parts.Length == 2).DistinctBy(static parts => parts[0])
            .ToDictionary(static parts => parts[0], static parts => parts[1]);
        _lastChordName = null;
    }

    protected override void WakeStep() => SetUrl(RouterSingleton.CurrentUrl);

    protected override void LateStep()
    {
        if (ChordBall.Chord == _lastChordName)
            return;
        _lastChordName = ChordBall.Chord;
        var direction = _directionsByChord.GetValueOrDefault(_lastChordName);
        UpObject.Active = direction == "U";
        DownObject.Active = direction == "D";
        AltContainer.Active = UpObject.Active || DownObject.Active;
        MainContainer.Active = !AltContainer.Active;
    }
}
