namespace Tirro.Shell;

/// <summary>Remembers where a learner has left the lists, while the program runs. Positions are fractions, 1 being the
/// top, so they hold in any size of window.</summary>
public static class ScrollPosition
{
    /// <summary>Identifies the learner. Another object after <see cref="Clear"/>.</summary>
    public static object Learner => Positions;

    private static Dictionary<string, Vector2> Positions => Stage.GetState<State>().Positions;

    public static void SetPosition(string key, Vector2 pos) => Positions[key] = pos;

    /// <summary>The stored position, or the top.</summary>
    public static Vector2 GetPosition(string key) => Positions.GetValueOrDefault(key, new(0, 1));

    /// <summary>Lets the next learner begin at the top of each list.</summary>
    public static void Clear() => Stage.GetState<State>().Positions = [];

    private sealed class State
    {
        public Dictionary<string, Vector2> Positions { get; set; } = [];
    }
}
