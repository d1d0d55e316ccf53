/*
 * Polls its handler each tick for the event data to show, and calls Wear when that differs from
 * the data in _worn. The tick also updates the countdown, and a click finishes the tutorial step
 * and opens BoardWeekPopup.
 */
namespace RibbonRoom;

/// <summary>The board week's icon at home.</summary>
public class BoardWeekMetaButtonController : BaseHomeIcon, IEventDressed
{
    public Picture Emblem = null!;
    public Figure Figure = null!;
    public CountdownBackgroundController Countdown = null!;

    private EventData? _worn;

    public bool WearsEventDress => true;

    private BoardWeekHandler Handler => (BoardWeekHandler)Feature!;

    public void OnClick()
    {
        Lessons.Finish(TutorialIndex.BoardEventIcon);
        PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Fills the icon at creation instead of waiting for the first tick.
        UpdateTick();
    }

    protected override void UpdateTick()
    {
        if (Handler.GetShownEventData() is not { } look)
            return;
        if (_worn != look)
            Wear(look);
        var left = Handler.RemainingTime;
        Countdown.Show(left);
        // At zero the icon's lesson is finished without a click, but only if it is the active one.
        if (left == 0 && ActiveIndex == TutorialIndex.BoardEventIcon)
            Lessons.Finish(ActiveIndex);
    }

    private void Wear(EventData look)
    {
        // A new icon's parts dress themselves. Later one event may follow the other.
        if (_worn != null)
            EventThemeApplier.Dress(Node, look);
        _worn = look;
        Emblem.Sprite = look.Emblem;
        Emblem.Node.SetActive(look.IconAnimation == null);
        Figure.Node.SetActive(look.IconAnimation != null);
        // Without an animation name the emblem alone is visible, and no figure data is loaded.
        if (look.IconAnimation is not { } name)
            return;
        Figure.Data = FigureData.Get(name);
        Figure.Play(look.MetaIconAnimName, loop: true);
    }
}
