namespace RibbonRoom;

/// <summary>What happens in the album.</summary>
public static partial class ItemCollectionEvents
{
    public record struct ModifyListsOnChangeType : IEvent;

    public record struct Unlocked : IEvent;
}
