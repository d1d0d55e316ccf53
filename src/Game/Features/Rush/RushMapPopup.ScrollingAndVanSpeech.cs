/*
 * Runs the timed scenes of the rush map: the tutorial scroll, the van's drive and the host's
 * speech. A drive goes through ShowJourneyAndRewards first and ends with praise, unless the event
 * has finished by then. Greeting, praise and end text share one host panel, so the event state is
 * read again after waits.
 */
using System.Globalization;

namespace RibbonRoom;

public sealed partial class RushMapPopup
{
    private const int GreetingTextCount = 2,
        PraiseTextCount = 5;

    public float SecondsBeforeScroll = 0.8f,
        MapScrollSeconds = 3.2f,
        SpeechBubbleSeconds = 2.8f;

    /// <summary>Scrolls in the tutorial from the end of the road down to its start.</summary>
    private async Task ScrollMapToRoadStart()
    {
        const float top = 1,
            bottom = 0;
        using (InputBlocker.Block(this))
        {
            MapScrollView.NormalizedVerticalPosition = top;
            await Async.Delay(SecondsBeforeScroll, DestroyToken);
            await Tween
                .AnimateValue(top, bottom, MapScrollSeconds, position => MapScrollView.NormalizedVerticalPosition = position, Node)
                .SetEase(Ease.InOutSine)
                .WaitForEnd(DestroyToken);
        }
        // Stays false while the map scrolls, so code that waits for this flag can't act on a
        // moving map.
        _isAutoScrollFinished = true;
    }

    private async Task DriveVanAndShowPraise(TravelEventJourney journey)
    {
        await ShowJourneyAndRewards(journey, new() { RibbonColor = RibbonColor.Turquoise, TitleKey = "key_rush_prizes" });
        if (ShownEventState != RecurringEventState.Finished)
            await ShowSpeechBubble(PickRandomText("key_main_popup_bubble_reward_", PraiseTextCount));
    }

    protected override async Task PlayJourneyAnimation(TravelEventJourney drive)
    {
        // The callback runs after each movement of the van and keeps the map scrolled to it. The
        // progress changes to the target step once the van has arrived.
        await RoadMap.DriveVanTo(drive.To, () => MapScrollView.JumpToNode(RoadMap.Van.Node));
        ShowStepProgress(drive.To);
    }

    private Task ShowGreeting() => ShowSpeechBubble(PickRandomText("key_main_popup_bubble_static_", GreetingTextCount));

    /// <summary>Replaces the rewards of the current step with the end text.</summary>
    protected override void ShowEndText(string text)
    {
        StepRewardsLayout.Node.DestroyChildren();
        ShowHostWithText(text);
    }

    private async Task ShowSpeechBubble(string text)
    {
        ShowHostWithText(text);
        await Async.Delay(SpeechBubbleSeconds, DestroyToken);
        // The event can end during the delay. The panel then has to stay open, because the end
        // text is shown in it too.
        if (ShownEventState == RecurringEventState.Finished)
            return;
        await HostPanel.ScaleTo(0, 0.25f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        HostPanel.SetActive(false);
    }

    private void ShowHostWithText(string text)
    {
        SpeechText.Text = text;
        HostFigure.SetSkins(Handler.Content.Look.HostSkin + (ShownEventState == RecurringEventState.Finished ? "-over" : "-map"));
        HostPanel.KillTweens();
        HostPanel.SetActive(true);
        HostPanel.SetScale(0);
        _ = HostPanel.ScaleTo(1, 0.45f).SetEase(Ease.OutBack);
    }

    private string PickRandomText(string keyPrefix, int count)
    {
        // The cap keeps the index within the existing texts: with a count of 5, a random value of
        // 5 would still give index 4.
        var textIndex = Math.Min(count - 1, (int)Rng.PickInRangeForVisualEffect(0, count));
        return Handler.GetEventText($"{keyPrefix}{textIndex}");
    }
}
