/*
 * Handles movement and speech on the rush map. Drive waits for the journey and its prizes before
 * the host speaks, and Move is the step that takes the van along the road. OpenHost fills and
 * shows the host panel, while Say also hides it again after a pause.
 */
using System.Globalization;

namespace RibbonRoom;

// What happens on the map: the first look at it, the drive and its prizes, and what the heroine has to say.
public sealed partial class RushMapPopup
{
    private const int Greetings = 2,
        Praises = 5;

    public float DelayBeforeScroll = 0.8f,
        ScrollSeconds = 3.2f,
        SpeechSeconds = 2.8f;

    /// <summary>For the lesson: from the sea down to the salon.</summary>
    private async Task StartAutoScroll()
    {
        using (ScreenInput.Hold(this))
        {
            Scroll.VerticalPosition = 1;
            await Async.Delay(DelayBeforeScroll, Life);
            await Tween.Value(1, 0, ScrollSeconds, place => Scroll.VerticalPosition = place, Node).With(Ease.InOutSine).Wait(Life);
        }
        _isAutoScrollFinished = true;
    }

    private async Task Drive(Travel drive)
    {
        await Travel(drive, new() { Ribbon = HeaderAnimationType.Turquoise, Title = "key_rush_prizes" });
        // Praise is skipped once the event is finished, as it would overwrite the farewell in the
        // same label.
        if (State != EventState.Finished)
            await Say(Pick("key_main_popup_bubble_reward_", Praises));
    }

    protected override async Task Move(Travel drive)
    {
        await Map.Drive(drive.To, () => Scroll.FocusOnItem(Map.Van.Node));
        SetProgressBar(drive.To);
    }

    private Task Greet() => Say(Pick("key_main_popup_bubble_static_", Greetings));

    /// <summary>What the road still promised stays there.</summary>
    protected override void ShowFarewell(string text)
    {
        StepRewards.Node.DestroyChildren();
        OpenHost(text);
    }

    private async Task Say(string text)
    {
        OpenHost(text);
        await Async.Delay(SpeechSeconds, Life);
        // Checked after the pause, since the state may have changed meanwhile. Returning here
        // leaves the farewell visible.
        if (State == EventState.Finished)
            return;
        await HostParent.ScaleTo(0, 0.25f).With(Ease.InBack).Wait(Life);
        HostParent.SetActive(false);
    }

    private void OpenHost(string text)
    {
        SpeechText.Text = text;
        Host.SetSkins(Handler.Content.Look.HostSkin + (State == EventState.Finished ? "-over" : "-map"));
        // A shrinking tween that is still running would work against the growth from 0 that starts
        // below.
        HostParent.KillTweens();
        HostParent.SetActive(true);
        HostParent.SetScale(0);
        _ = HostParent.ScaleTo(1, 0.45f).With(Ease.OutBack);
    }

    /// <summary>
    /// Text numbers start at 0, so a count of 2 gives the endings 0 and 1. The cap turns a drawn 2
    /// into 1.
    /// </summary>
    private string Pick(string key, int count) =>
        Handler.Text(key + Math.Min(count - 1, (int)Rng.Cosmetic(0, count)).ToString(CultureInfo.InvariantCulture));
}
