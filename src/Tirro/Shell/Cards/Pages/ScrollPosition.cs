namespace Tirro.Shell;

/// <summary>Remembers where lists were left, while the program runs. Positions are fractions, 1 being the top, so they
/// hold in any size of window.</summary>
public static class ScrollPosition
{
    private static Dictionary<string, Vector2> Positions => Stage.GetState<State>().Positions;

    public static void SetPosition(string key, Vector2 pos) => Positions[key] = pos;

    /// <summary>The stored position, or the top.</summary>
    public static Vector2 GetPosition(string key) => Positions.GetValueOrDefault(key, new(0, 1));

    public static void Clear() => Positions.Clear();

    private sealed class State
    {
        public Dictionary<string, Vector2> Positions { get; } = [];
    }
}
