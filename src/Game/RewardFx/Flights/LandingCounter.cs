namespace RibbonRoom;

/// <summary>Counts the flights of one tier and reports once when all are down, however they overtake each other.</summary>
public sealed class LandingCounter(Action allLanded)
{
    // The tier itself holds one count while it is being launched, so an early landing cannot end it.
    private int _pendingLandings = 1;

    /// <summary>Adds a flight; the result is to be called when it lands, and counts only once.</summary>
    public Action AddFlight()
    {
        _pendingLandings++;
        bool landed = false;
        return () =>
        {
            if (landed)
                return;
            landed = true;
            CountLanding();
        };
    }

    /// <summary>No more flights follow. A tier in which nothing could fly ends here.</summary>
    public void FinishAddingFlights() => CountLanding();

    private void CountLanding()
    {
        _pendingLandings--;
        if (_pendingLandings == 0)
            allLanded();
    }
}
