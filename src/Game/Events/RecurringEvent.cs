namespace Tavrel;

/// <summary>What the recurring events hear of the board.</summary>
public static partial class RecurringEvent
{
    public record struct CurrencyClicked(ItemController ItemController) : IEvent;
}
