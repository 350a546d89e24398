namespace Tirro.Browser;

/// <summary>Remembers while the program runs where lists were left: 1 is the top, so that it holds in any shape of the
/// window.</summary>
public static class ScrollPosition
{
    private static Dictionary<string, Vector2> Places => Stage.GetState<State>().Places;

    public static void SetPosition(string key, Vector2 pos) => Places[key] = pos;

    /// <summary>The top, where nobody has been yet.</summary>
    public static Vector2 GetPosition(string key) => Places.GetValueOrDefault(key, new(0, 1));

    private sealed class State
    {
        public Dictionary<string, Vector2> Places { get; } = [];
    }
}
