namespace Engine;

/// <summary>A component that is told after its object's rectangle has got another size.</summary>
public interface ISizeChanged
{
    void SizeChanged();
}
