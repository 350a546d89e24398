namespace Engine;

/// A media item while it plays.
internal sealed class MediaVoice(MediaSound sound, Mixer mixer) : Voice
{
    /// The last block fades out and counts as not played.
    protected override int Fill(Span<float> output, long position) =>
        sound.Read(output, position, Speed, IsStopping, mixer.WaitsForSounds);
}
