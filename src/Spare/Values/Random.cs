namespace Orvo.Core.Utility;

/// <summary>Quick random values; every thread draws from its own generator.</summary>
public static class Random
{
    /// <summary>A whole number from begin up to, not including, end; a float between them.</summary>
    public static T Range<T>(T begin, T end) => (begin, end) switch
    {
        (int from, int to) => (T)(object)RandomInt(from, to),
        (float from, float to) => (T)(object)RandomFloat(from, to),
        _ => throw new ArgumentException("Unsupported type " + typeof(T).FullName),
    };

    public static bool Bool() => RandomInt(0, 2) > 0;

    private static int RandomInt(int begin, int end) => System.Random.Shared.Next(begin, end);

    private static float RandomFloat(float begin, float end) =>
        (float)(System.Random.Shared.NextDouble() * (end - begin)) + begin;
}
