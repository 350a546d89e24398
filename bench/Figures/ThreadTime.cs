using System.Runtime.InteropServices;

namespace Figures;

/// <summary>The processor time of the current thread, which is independent of other programs.</summary>
internal static partial class ThreadTime
{
    private const int OfThisThread = 3;

    public static double Milliseconds
    {
        get
        {
            if (clock_gettime(OfThisThread, out var time) != 0)
                throw new PlatformNotSupportedException();
            return time.Seconds * 1000.0 + time.Nanoseconds / 1e6;
        }
    }

    [LibraryImport("libc")]
    private static partial int clock_gettime(int clock, out Time time);

    private struct Time
    {
        public long Seconds;
        public long Nanoseconds;
    }
}
