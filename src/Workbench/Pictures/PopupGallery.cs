/*
 * Plays a headless game, opens popups one by one and saves a picture of each, with optional strips
 * of their animations. Run creates the gallery, and CaptureAllPopups prepares the player and
 * visits the home screen and then the board, or only the given events. CapturePopup handles one
 * popup from opening to closing. It relies on WaitUntilIdle and CloseAllPopups, so that each popup
 * starts from a quiet screen.
 */
namespace Workbench;

/// <summary>Takes pictures of all popups, and reports texts that had to shrink too much.</summary>
internal sealed partial class PopupGallery(string folder, string[] names, float scale, string language, bool takesAnimationScreenshots)
{
    // On this day, the daily challenge grants boxes that have their own popup.
    internal const double SecondsFromGameStartToSecondSunday = 11 * 86400;

    private const float MinReadableFontSize = 30;

    // The screenshots cover the slowest opening and closing animation, with an interval short enough to show jumps.
    private const int ScreenshotsPerAnimation = 20;
    /// <summary>
    /// 20 screenshots at this interval cover about 0.6 seconds.
    /// </summary>
    private const float SecondsBetweenScreenshots = 0.03f;

    private readonly HeadlessGame _game = new(isDeveloper: true);
    /// <summary>
    /// Null until the first strip starts. Each new strip replaces the previous one.
    /// </summary>
    private ScreenshotStrip? _animationScreenshots;

    [Command(
        "gallery [NAME...] [-o DIR] [--language en] [--scale 0.3] [--events 1,2] [--films]",
        "Takes a picture of every popup, and reports texts that had to shrink too much to fit.",
        "NAME  Only popups whose names start with this",
        "-o DIR  The folder to write to; otherwise gallery",
        "--language en  The language of the texts",
        "--scale 0.3  The size of the pictures, relative to the screen",
        "--events 1,2  Only the popups of the events with these IDs",
        "--films  Also takes pictures of how the popups open and close"
    )]
    public static int Run(CommandArguments arguments)
    {
        var gallery = new PopupGallery(
            arguments.FindOptionValue("-o") ?? "gallery",
            arguments.PositionalArguments,
            arguments.GetOptionNumber("--scale", 0.3f),
            arguments.FindOptionValue("--language") ?? LocalizedTexts.EnglishLanguageCode,
            arguments.HasOption("--films")
        );
        // Creating the gallery has already created the game, so it is disposed here, even if a
        // capture throws.
        using (gallery._game)
            gallery.CaptureAllPopups(arguments.FindOptionValue("--events")?.Split(',').Select(int.Parse).ToList());
        return 0;
    }

    private void CaptureAllPopups(List<int>? eventIds)
    {
        Device.Language = language;
        // Reads the field at each frame, so a new strip receives frames without another
        // subscription.
        _game.FrameCompleted += () => _animationScreenshots?.OnFrame();
        _game.Start().SetPlayerLevelAndBoosters(level: 16, boosters: 3);
        _game.Restart(SecondsFromGameStartToSecondSunday);
        WaitUntilIdle();
        CloseAllPopups();
        OpenScreenAndSaveScreenshot("home", "HomeButton");
        // The name filter still applies to events, so a NAME has to start like "Event3" to match
        // here. The board is not visited.
        if (eventIds != null)
        {
            eventIds.ForEach(CaptureEventPopups);
            return;
        }
        foreach (var (name, open) in PopupOpeners.GetHomePopupOpeners(_game))
            CapturePopup(name, open);
        OpenScreenAndSaveScreenshot("board", "PlayButton");
        foreach (var (name, open) in PopupOpeners.GetBoardPopupOpeners(_game).Concat(PopupOpeners.GetBoosterTargetPopupOpeners()))
            CapturePopup(name, open);
    }

    private void OpenScreenAndSaveScreenshot(string screenName, string buttonName)
    {
        // Closing the popups may lead back to the previous screen, so the screen is then opened again.
        for (var tries = 0; tries < 4 && _game.ScreenName != screenName; tries++)
        {
            _game.Tap(buttonName);
            WaitUntilIdle();
            CloseAllPopups();
        }
        // Saved regardless of the name filter, and also if the tries ran out.
        SaveScreenshot(screenName);
    }

    private void CapturePopup(string name, Action open)
    {
        // Without names, everything is captured. Otherwise one matching beginning is enough, and
        // upper and lower case matter.
        if (names.Length > 0 && !names.Any(name.StartsWith))
            return;
        // Has to start before the popup opens, because the opening plays during WaitUntilIdle. For
        // the same reason, the "-out" strip starts before CloseAllPopups.
        StartAnimationScreenshots($"{name}-in");
        RunAndLogErrors(name, open);
        WaitUntilIdle();
        // The last parts of the popup are still animated when the input is already unblocked.
        _game.RunFor(0.5f);
        if (FindNewestPopup() == null)
            Console.WriteLine($"{name}: no popup opened");
        else
        {
            SaveScreenshot(name);
            PrintTooSmallTexts(name);
            StartAnimationScreenshots($"{name}-out");
        }
        CloseAllPopups();
    }

    private void StartAnimationScreenshots(string name)
    {
        if (takesAnimationScreenshots)
            _animationScreenshots = new(GetFilePath(name), ScreenshotsPerAnimation, SecondsBetweenScreenshots);
    }

    private void RunAndLogErrors(string name, Action action)
    {
        // One failing popup must not end the whole run, so the exception is printed and the next
        // popup follows.
        try
        {
            action();
        }
        catch (Exception fault)
        {
            Console.WriteLine($"{name}: {fault.GetType().Name} {fault.Message}");
        }
    }

    /// <summary>True if the text is too small to read, or still too long for its node.</summary>
    internal static bool IsHardToRead(Label label) => label.IsTooLargeForNode || label.FontSizeAfterShrinking < MinReadableFontSize;

    private void PrintTooSmallTexts(string name)
    {
        foreach (var label in FindNewestPopup()?.Node.GetComponentsInChildren<Label>(activeOnly: true) ?? [])
        {
            // Texts of at most one character are ignored. A longer label that shrank from 40 to 28
            // is below 30 and is printed as "font size 28 instead of 40".
            if (!IsHardToRead(label) || label.Text.Trim().Length <= 1)
                continue;
            var remark = label.IsTooLargeForNode ? ", and still too long" : "";
            Console.WriteLine(
                $"{language} {name} {label.Node.Name}: font size {label.FontSizeAfterShrinking:0} instead of {label.FontSize:0}{remark}: {label.Text}"
            );
        }
    }

    // Unlike HeadlessGame.PopupName, this includes the strip that describes a chosen booster, because the strip has no popup layer.
    private static BasePopup? FindNewestPopup() => PopupManager.PopupStack.TryGetNewestPopup(out var popup) ? popup : null;

    private void SaveScreenshot(string name) => HeadlessEngine.SaveScreenshot(GetFilePath(name), scale);

    /// <summary>
    /// With --language de, the home screen becomes home.de.png, so several languages can share a
    /// folder.
    /// </summary>
    private string GetFilePath(string name) => Path.Combine(folder, $"{name}.{language}.png");

    private void WaitUntilIdle()
    {
        var idleFrameCount = 0;
        // Needs 30 idle frames in a row, because a single idle frame may just be a gap between two
        // animations. A busy frame after 29 idle ones starts the count again. After 900 frames the
        // method returns anyway, so a popup that never rests cannot block the run.
        for (var frame = 0; frame < 900 && idleFrameCount < 30; frame++)
        {
            RunAndLogErrors("play", () => _game.RunFrames());
            var isIdle = _game.AcceptsInput && !_game.GameRoot.RewardFlights.AreRewardsFlying;
            idleFrameCount = isIdle ? idleFrameCount + 1 : 0;
        }
    }

    private void CloseAllPopups()
    {
        const int MaxTries = 12,
            TriesWithEscape = 4;
        const string BackgroundPosition = "px:560,2000";
        // Looks for the newest popup again in each round, because closing one may reveal or open
        // another. The tries count for all popups together: from the fifth round on, even a popup
        // that has just appeared gets a background click instead of Escape. After 12 rounds,
        // whatever is still open stays.
        for (var tries = 0; FindNewestPopup() is { } popup && tries < MaxTries; tries++)
        {
            // On Escape, these popups continue with their next step, or return to the previous popup.
            var opensOtherPopupOnEscape = popup is SeasonPassPopupBase or DeclineOfferPopup;
            var hasIgnoredEscape = tries >= TriesWithEscape;
            if (opensOtherPopupOnEscape)
                popup.Close();
            else if (hasIgnoredEscape)
                PopupManager.PopupStack.OnBackgroundClicked();
            else
                _game.PressKey(Key.Escape);
            WaitUntilIdle();
            // Closing a popup may bring up rewards, which are tapped away within the same try.
            if (_game.PopupName == nameof(RewardPresentationPopup))
                _game.Tap(BackgroundPosition);
            WaitUntilIdle();
        }
    }
}
