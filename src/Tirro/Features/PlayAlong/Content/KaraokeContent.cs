using Orvo.Music;

namespace Tirro.PlayAlong;

/// <summary>A song with its bars, its sound and its tempo.</summary>
public sealed class KaraokeContent(
    string songId, IReadOnlyList<IKaraokeContentSection> sections, ITransport transport, float tempo,
    TimeSignature timeSignature) : IKaraokeContent
{
    private const float WholePercentage = 100;

    public string SongId => songId;

    public IReadOnlyList<IKaraokeContentSection> Sections => sections;

    public ITransport Transport => transport;

    public float Tempo => tempo;

    public float BeatsPerMeasure => timeSignature.Beats;

    public TimeSignature TimeSignature => timeSignature;

    public int NormalizedTempo => GetNormalizedTempo(tempo);

    /// <summary>Converts a tempo to per cent of the song's original tempo.</summary>
    public int GetNormalizedTempo(float beatsPerMinute) =>
        tempo > 0 ? (int)MathF.Round(beatsPerMinute * WholePercentage / tempo) : 0;
}
