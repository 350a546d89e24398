namespace ContentBuilder.Playing;

/// <summary>Notes go in, and a track as long as the song comes out.</summary>
internal interface IInstrument
{
    float[] Sound(IEnumerable<Played> notes, double seconds);
}
