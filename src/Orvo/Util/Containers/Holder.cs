namespace Orvo.Core.Container;

/// <summary>A box around one value. No box means that nothing has been loaded yet.</summary>
public class Holder<T>
{
    public T value;

    public Holder() => value = default!;

    public Holder(T value) => this.value = value;
}
