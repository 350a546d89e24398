namespace Tirro.Shell;

/// A component of a page that wants to know with what address the page was opened.
public interface IOpened
{
    void Opened(Url address);
}

/// A component of a page in which the way back may lead through a place of its own first.
public interface IStepsBack
{
    /// False if the page itself is to be left.
    bool StepBack();
}
