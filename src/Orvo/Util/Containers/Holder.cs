namespace Orvo.Core.Container;

/// <summary>Contains a loaded value, so that null can mean that nothing has been loaded yet.</summary>
public class Holder<T>
{
    public T value;

    public Holder() => value = default!;

    public Holder(T value) => this.value = value;
}
