namespace Tirro.Shell;

/// <summary>A component of a page that wants to know with what address the page was opened.</summary>
public interface IPageOpened
{
    void Opened(Url address);
}

/// <summary>A component of a page in which the way back may lead through a place of its own first.</summary>
public interface IBackHandler
{
    /// <summary>False if the page itself is to be left.</summary>
    bool StepBack();
}
