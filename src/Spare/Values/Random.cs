namespace Orvo.Core.Utility;

/// <summary>Fast random numbers, with a generator per thread.</summary>
public static class Random
{
    /// <summary>Returns a random integer from begin up to, but not including, end, or a float between them.</summary>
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
