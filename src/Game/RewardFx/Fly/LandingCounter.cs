namespace RibbonRoom;

/// <summary>Counts the flights of one tier and reports once when all are down, however they overtake each other.</summary>
public sealed class LandingCounter(Action allLanded)
{
    // The tier itself holds one count while it is being launched, so an early landing cannot end it.
    private int _pending = 1;

    /// <summary>Adds a flight; the result is to be called when it lands, and counts only once.</summary>
    public Action Expect()
    {
        _pending++;
        bool landed = false;
        return () =>
        {
            if (landed)
                return;
            landed = true;
            CountDown();
        };
    }

    /// <summary>No more flights follow. A tier in which nothing could fly ends here.</summary>
    public void Launched() => CountDown();

    private void CountDown()
    {
        if (--_pending == 0)
            allLanded();
    }
}
