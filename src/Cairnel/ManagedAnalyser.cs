/*
 * Collects samples of any length into the caller's fixed buffer. Begin empties it, Process fills
 * it and calls back, and End drops no samples into a last callback: a partly filled buffer goes
 * unreported.
 */
namespace Cairnel;

/// <summary>Fills a buffer of the caller, and calls back each time it is full.</summary>
internal sealed unsafe class ManagedAnalyser(nint user, Action<nint, float> begin, Action<nint> end,
    Action<nint, int> process, nint buffer, int size) : AudioComponent
{
    private int _filled;

    public override void Begin()
    {
        _filled = 0;
        begin(user, SampleInput.Rate);
    }

    public override void Process(ReadOnlySpan<float> samples)
    {
        while (!samples.IsEmpty)
        {
            // With a size of 4, 10 samples give two callbacks and leave _filled at 2.
            var part = samples[..Math.Min(samples.Length, size - _filled)];
            part.CopyTo(new Span<float>((float*)buffer + _filled, part.Length));
            samples = samples[part.Length..];
            _filled += part.Length;
            if (_filled < size)
                return;
            _filled = 0;
            // The callback has to finish with the buffer before it returns, since the next samples
            // overwrite it from the start.
            process(user, size);
        }
    }

    public override void End() => end(user);
}
