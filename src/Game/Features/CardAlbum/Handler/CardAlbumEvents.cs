namespace RibbonRoom.CardAlbumEvents;

public record struct StarCountChanged(int StarCount) : IBusEvent;

/// <summary>Raised when the player can replace the cards of packs again.</summary>
public record struct CardReplacementsRefilled : IBusEvent;
