// Reports for translators.
public sealed partial class DPOptions
{
    private const string Localization = "20-Localization";

    [Option(Localization)]
    public bool PassCoins { get; set; }

    [Option(Localization)]
    public void CheckLocalizationCurrentBoard() => Raise(new DpDebuggerEvent.CheckLocalizationCurrentBoard(PassCoins));

    [Option(Localization)]
    public void MapLocalizationCurrentBoard() => Raise(new DpDebuggerEvent.MapLocalizationCurrentBoard());
}

public static partial class DpDebuggerEvent
{
    public record struct CheckLocalizationCurrentBoard(bool IsPassCoins) : IEvent;

    public record struct MapLocalizationCurrentBoard : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.CheckLocalizationCurrentBoard>,
        IEventReceiver<DpDebuggerEvent.MapLocalizationCurrentBoard>
{
    public void OnEvent(DpDebuggerEvent.CheckLocalizationCurrentBoard e) => TextCheats.CheckItemNames(e.IsPassCoins);

    public void OnEvent(DpDebuggerEvent.MapLocalizationCurrentBoard e) => TextCheats.ListItemNames();
}
