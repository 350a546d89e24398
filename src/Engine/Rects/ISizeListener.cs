namespace Engine;

/// <summary>A component that is called after the size of its object's rectangle has changed.</summary>
public interface ISizeListener
{
    void SizeChanged();
}
