namespace ContentBuilder.Playing;

/// Notes go in, and a track as long as the song comes out.
internal interface IInstrument
{
    float[] Sound(IEnumerable<Played> notes, double seconds);
}
