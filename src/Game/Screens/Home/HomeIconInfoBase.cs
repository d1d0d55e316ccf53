namespace VevazAzovaz.Screens;

/// <summary>The kinds of home icon that features add and remove while the game runs.</summary>
public enum HomeIconType
{
    RecurringEvent,
    CardCollection,
}

/// <summary>Names a home icon that is to be removed.</summary>
public record HomeIconInfoBase(HomeIconType HomeIconType);

/// <summary>Names the icon of a recurring event.</summary>
public record RecurringEventHomeIconInfo(int ID) : HomeIconInfoBase(HomeIconType.RecurringEvent);

/// <summary>Names the icon of a card album.</summary>
public record CardCollectionHomeIconInfo(int ID) : HomeIconInfoBase(HomeIconType.CardCollection);
