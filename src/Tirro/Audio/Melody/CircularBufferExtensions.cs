namespace Tirro.EarTraining;

/// <summary>Calculates the mean and the standard deviation of a buffer.</summary>
public static class CircularBufferExtensions
{
    public static float Average(this CircularBuffer<float> buffer) => buffer.AvgAndStdDev().Average;

    public static float StdDev(this CircularBuffer<float> buffer) => buffer.AvgAndStdDev().StdDev;

    public static (float Average, float StdDev) AvgAndStdDev(this CircularBuffer<float> buffer) =>
        CalculateWeighted(buffer, static _ => 1);

    public static float AverageWindowed(this CircularBuffer<float> buffer) => buffer.AvgAndStdDevWindowed().Average;

    /// <summary>Calculates the mean and the standard deviation with weights that fall from the oldest value to the
    /// newest.</summary>
    public static (float Average, float StdDev) AvgAndStdDevWindowed(this CircularBuffer<float> buffer) =>
        CalculateWeighted(buffer, WindowFunc);

    /// <summary>Returns a weight that falls smoothly from 1 to 0 while <paramref name="t"/> rises from 0 to
    /// 1.</summary>
    public static float WindowFunc(float t)
    {
        var u = Math.Clamp(t, 0, 1);
        return 1 - (3 * u * u - 2 * u * u * u);
    }

    private static (float Average, float StdDev) CalculateWeighted(
        CircularBuffer<float> buffer, Func<float, float> weight)
    {
        double weights = 0, sum = 0, squares = 0;
        for (var i = 0; i < buffer.Count; i++)
        {
            var w = weight((float)i / buffer.Count);
            weights += w;
            sum += w * buffer.Get(i);
        }

        var average = sum / weights;
        for (var i = 0; i < buffer.Count; i++)
            squares += weight((float)i / buffer.Count) * Math.Pow(buffer.Get(i) - average, 2);
        return ((float)average, (float)Math.Sqrt(squares / weights));
    }
}
