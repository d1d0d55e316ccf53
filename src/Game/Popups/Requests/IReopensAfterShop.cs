namespace RibbonRoom;

/// <summary>A popup that makes way when its gem counter is tapped, and opens again once the shop has closed.</summary>
public interface IReopensAfterShop
{
    void ReopenAfterShop();
}
