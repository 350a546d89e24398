namespace Orvo.Core.Container;

/// A box around one value. No box means that nothing has been loaded yet.
public class Holder<T>
{
    public T value;

    public Holder() => value = default!;

    public Holder(T value) => this.value = value;
}
