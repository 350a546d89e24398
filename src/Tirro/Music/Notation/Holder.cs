namespace MusicXml;

/// <summary>A value that may not have been given: then there is no holder.</summary>
public sealed class Holder<T>(T? value)
{
    public T? value = value;

    public Holder() : this(default) { }
}
