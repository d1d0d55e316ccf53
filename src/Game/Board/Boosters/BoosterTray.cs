/*
 * Sets up the booster buttons once the board is initialized: each button gets the data at its own
 * index, then the buttons' picture nodes are registered as flight targets for rewards.
 */
namespace RibbonRoom;

public sealed class BoosterTray : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    /// <summary>The booster buttons, sorted by booster id.</summary>
    public List<BoosterButton> BoosterButtons = [];

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        var boosters = e.BoardData.BoosterItemList;
        if (!e.BoardData.ShowBoosters)
        {
            Node.SetActive(false);
        }
        else if (boosters.Count != BoosterButtons.Count)
        {
            // Zip pairs by index and silently drops a surplus, so with unequal counts a button
            // could get another booster's data. In that case no button is set up.
            LogManager.LogWarning("invalid booster entity and controller count!");
        }
        else
        {
            foreach (var (button, data) in BoosterButtons.Zip(boosters))
                button.Initialize(data, e.Board);
            CurrentGame.RewardFlights.FlightTargets.SetBoosterButtons(
                BoosterButtons.Select(button => (button.ID, button.BoosterItemImage.Node))
            );
        }
    }

    /// <summary>Shows how many boosters the player has now.</summary>
    public void UpdateButtons() => BoosterButtons.ForEach(button => button.UpdateButtonUnlessOutOfBoosters());
}
