/*
 * Shows one station of the route and plays what happens when the heroine passes it. ShowStation
 * sets the view up, then GalacticDreamSky calls ShowProgressToStation at each step of the flight
 * towards it, and PlayStationCompletedAnimation shortly before she arrives. These methods share
 * _isCompleted: while it is true, progress calls change nothing.
 */
namespace RibbonRoom;

/// <summary>A station: a button that the heroine presses, and a capsule with a reward.</summary>
public sealed class GalacticDreamStationView : Component
{
    private const string ButtonPressClipName = "animation";

    public Figure ButtonFigure = null!;
    public Label StationNumberText = null!;
    public Label StationNameText = null!;
    public Node RewardCapsule = null!;

    /// <summary>The picture of the lit capsule, above the dark one.</summary>
    public Picture LitCapsulePicture = null!;
    public Layout RewardRow = null!;
    public Node CheckMark = null!;

    /// <summary>The progress bar, which is visible only at the next station.</summary>
    public Node ProgressBarArea = null!;
    public ProgressBar ProgressBar = null!;
    public Picture CurrencyImage = null!;

    public float SecondsFromButtonPressToCapsuleLight = 0.12f;

    private int _pointsToCompleteStation;
    private bool _isCompleted;

    public enum StationState
    {
        Default,
        Current,
        Done,
    }

    public void ShowStation(RecurringEventStepData step, int stationNumber, string stationName, Sprite? currencySprite, StationState state)
    {
        _pointsToCompleteStation = step.NeededPoint;
        _isCompleted = state == StationState.Done;
        StationNumberText.Text = $"{stationNumber}";
        StationNameText.Text = stationName;
        CurrencyImage.Sprite = currencySprite;
        step.GetValidRewards().CreateRewardViews(RewardRow.Node);
        // Starts at 0 even for the current station. The sky fills in its real progress when it
        // places the heroine, after all stations are created.
        ProgressBar.Initialize(_pointsToCompleteStation, 0);
        ProgressBar.UpdateProgressText(0, _pointsToCompleteStation);
        ProgressBarArea.SetActive(state == StationState.Current);
        ShowWhetherStationIsCompleted();
    }

    private void ShowWhetherStationIsCompleted()
    {
        LitCapsulePicture.Node.SetActive(_isCompleted);
        RewardRow.Node.SetActive(!_isCompleted);
        CheckMark.SetActive(_isCompleted);
        if (_isCompleted)
            ShowButtonAsPressed();
    }

    private void ShowButtonAsPressed()
    {
        // Speed 0 at the end of the clip holds its last frame, so a station passed earlier looks
        // pressed without playing the movement again.
        var playback = ButtonFigure.PlayClip(ButtonPressClipName);
        playback.Speed = 0;
        playback.PlayedSeconds = playback.ClipDuration;
    }

    /// <summary>Shows the progress while the heroine is on her way to this station.</summary>
    public void ShowProgressToStation(float progressFraction)
    {
        if (_isCompleted)
            return;
        // Runs on every tween step, so the pop-in may start only while the area is still hidden,
        // or it would restart from scale 0 each time.
        if (!ProgressBarArea.Active)
            PlayPopInAnimation(ProgressBarArea);
        // Rounded to whole points: 0.25 of 30 is 7.5 and shows 8, while 0.999 of 100 already shows
        // 100.
        var points = (int)MathF.Round(progressFraction * _pointsToCompleteStation);
        ProgressBar.Initialize(_pointsToCompleteStation, points);
        ProgressBar.UpdateProgressText(points, _pointsToCompleteStation);
    }

    public async Task PlayStationCompletedAnimation()
    {
        // Must be set before the first await, because the flight does not wait for this task. The
        // button is pressed at about 0.98 of the way, and the progress calls for the rest would
        // otherwise bring the bar back after it is hidden.
        _isCompleted = true;
        ButtonFigure.PlayClip(ButtonPressClipName);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
        await Async.Delay(SecondsFromButtonPressToCapsuleLight, DestroyToken);
        VisualEffects.Play("DreamBurst", RewardCapsule.WorldPosition, Node);
        _ = AnimationPreset.GetByName("Punch").StartAnimation(RewardCapsule);
        ProgressBarArea.SetActive(false);
        await LightUpCapsule();
        await RewardRow.Node.ScaleTo(0, 0.22f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        RewardRow.Node.SetActive(false);
        PlayPopInAnimation(CheckMark);
    }

    private async Task LightUpCapsule()
    {
        LitCapsulePicture.Node.SetActive(true);
        LitCapsulePicture.Alpha = 0;
        await Tween.AnimateValue(0, 1, 0.25f, alpha => LitCapsulePicture.Alpha = alpha, Node).WaitForEnd(DestroyToken);
    }

    /// <summary>
    /// The growth is not awaited, so callers continue while the node is still small.
    /// </summary>
    internal static void PlayPopInAnimation(Node node)
    {
        node.SetActive(true);
        node.SetScale(0);
        _ = node.ScaleTo(1, 0.3f).SetEase(Ease.OutBack);
    }
}
