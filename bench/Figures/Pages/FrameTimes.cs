namespace Figures;

/// <summary>Measures frames: the main thread's median, 99th percentile and maximum, the processor time and allocations
/// of all threads, and the longest pause for garbage collection.</summary>
internal static class FrameTimes
{
    public static void PrintHeader(int width, int height, float density) =>
        Console.WriteLine(
            $"{$"{width} x {height}, density {density}",-40}"
            + $"{"median",8}{"99 %",8}{"worst",8}  ms{"all",8}{"bytes",9}{"stood",8}");

    public static void Measure(HeadlessHost host, string name, int length, Action<int>? act = null)
    {
        List<double> frames = [];
        var stood = 0.0;
        var (bytes, cpu) = (GC.GetTotalAllocatedBytes(), Environment.CpuUsage.TotalTime);
        for (var i = 0; i < length; i++)
        {
            var (start, before) = (ThreadTime.Milliseconds, GC.GetTotalPauseDuration());
            act?.Invoke(i);
            host.Step();
            frames.Add(ThreadTime.Milliseconds - start);
            stood = Math.Max(stood, (GC.GetTotalPauseDuration() - before).TotalMilliseconds);
        }

        bytes = (GC.GetTotalAllocatedBytes() - bytes) / length;
        var all = (Environment.CpuUsage.TotalTime - cpu).TotalMilliseconds / length;
        frames.Sort();
        Console.WriteLine(
            $"{name,-40}{frames[length / 2],8:0.00}{frames[length * 99 / 100],8:0.00}{frames[^1],8:0.00}"
            + $"    {all,8:0.00}{bytes,9}{stood,8:0.0}");
    }
}
