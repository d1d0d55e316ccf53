namespace RibbonRoom;

/// <summary>Counts the flights of one group and calls back once when all have landed.</summary>
public sealed class RewardFlightGroup(Action allLanded)
{
    // Starts at 1, so that an early landing cannot finish the group before all flights were added.
    private int _pendingLandingCount = 1;

    /// <summary>Adds a flight and returns the action to call when it lands. Only the first call counts.</summary>
    public Action AddFlightAndGetLandedCallback()
    {
        _pendingLandingCount++;
        bool landed = false;
        return () =>
        {
            if (landed)
                return;
            landed = true;
            CountLanding();
        };
    }

    /// <summary>Must be called after the last flight was added. If no flight is left, the group finishes immediately.</summary>
    public void FinishAddingFlights() => CountLanding();

    private void CountLanding()
    {
        _pendingLandingCount--;
        if (_pendingLandingCount == 0)
            allLanded();
    }
}
