namespace Engine;

/// A component that is told after its object's rectangle has got another size.
public interface ISizeChanged
{
    void SizeChanged();
}
