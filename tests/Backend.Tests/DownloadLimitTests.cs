/*
 * Checks that the bytes of all open responses share one maximum, and that a response which arrives
 * too slowly is cut off. Each test wraps its streams with Watch and reads them. The clock only
 * moves when a test changes Passed, so nothing waits for real time.
 */
using System.IO.Pipelines;

namespace Backend.Tests;

public class DownloadLimitTests
{
    private readonly SteppedClock _clock = new();

    private sealed class SteppedClock : TimeProvider
    {
        public TimeSpan Passed { get; set; }

        /// <summary>
        /// One unit of the timestamp is one tick, so Passed.Ticks needs no conversion.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Passed.Ticks;
    }

    [Fact]
    public async Task LimitsAllResponsesTogetherUntilTheyAreClosed()
    {
        DownloadLimit arrivals = new(_clock, maxBytes: 1000);
        var first = arrivals.Watch(new MemoryStream(new byte[600]));
        await first.CopyToAsync(Stream.Null);
        await using (var second = arrivals.Watch(new MemoryStream(new byte[600])))
            await Assert.ThrowsAsync<HttpIOException>(() => second.CopyToAsync(Stream.Null));
        // 600 and 600 exceeded 1000 while both were open; after both are closed, 600 fit again.
        await first.DisposeAsync();
        await using var third = arrivals.Watch(new MemoryStream(new byte[600]));
        await third.CopyToAsync(Stream.Null);
    }

    [Theory]
    [InlineData(1, 500, false)]
    [InlineData(5000, 1000, true)]
    public async Task AbandonsAVerySlowResponse(int bytes, int milliseconds, bool arrives)
    {
        Pipe line = new();
        await using var body = new DownloadLimit(_clock, maxBytes: 10_000_000).Watch(line.Reader.AsStream());
        var error = await Xunit.Record.ExceptionAsync(async () =>
        {
            for (var i = 0; i < 1000; i++)
            {
                await line.Writer.WriteAsync(new byte[bytes]);
                // 1 byte in 500 ms is 2 bytes a second. 5000 a second add up to 5,000,000, below
                // the maximum, so only speed decides.
                _clock.Passed += TimeSpan.FromMilliseconds(milliseconds);
                await body.ReadExactlyAsync(new byte[bytes]);
            }
        });
        Assert.Equal(arrives, error is null);
    }
}
