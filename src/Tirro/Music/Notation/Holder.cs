namespace MusicXml;

/// <summary>Contains an optional value. The holder itself is null if none was given.</summary>
public sealed class Holder<T>(T? value)
{
    public T? value = value;

    public Holder() : this(default) { }
}
