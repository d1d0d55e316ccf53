namespace RibbonRoom;

/// <summary>A popup that closes when the player clicks the gem counter, and opens again after the shop.</summary>
public interface IReopensAfterShop
{
    void ScheduleReopeningAfterShop();
}
