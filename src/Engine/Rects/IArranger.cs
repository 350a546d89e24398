namespace Engine;

/// A component that places the children of its object, or fits the object to them. The horizontal pass (axis 0) is
/// over for a whole tree before the vertical one (axis 1) begins, so that heights may follow from widths.
public interface IArranger
{
    void Arrange(int axis);
}
