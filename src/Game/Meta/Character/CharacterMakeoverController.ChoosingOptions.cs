/*
 * Shows one button per option of a task, previews the clicked one on the character, and applies or
 * cancels the choice. OpenTaskOptions serves two routes: a new task, whose chosen index goes to
 * whoever awaits LetPlayerChooseOption, and a finished task in edit mode, whose saved choice is
 * changed here. A null _taskWithOpenOptions means that there is no choice to make, and then clicks
 * do nothing. Previews change just the figure, so cancelling only has to show SavedOutfit again.
 */
namespace RibbonRoom;

// The row of options for a task. Nothing is paid or saved until the player applies an option.
public sealed partial class CharacterMakeoverController
{
    private const int NoSelectedOptionIndex = -1;

    public Node OptionPanel = null!;
    public Node OptionButtonParent = null!;
    public Node CancelOptionButton = null!;
    public Node ApplyOptionButton = null!;

    private readonly List<MakeoverOptionButton> _optionButtons = [];
    private MakeoverTask? _taskWithOpenOptions;
    /// <summary>
    /// Renewed for each new task and completed by OnApplyOptionClicked outside edit mode.
    /// </summary>
    private TaskCompletionSource<int?>? _appliedOptionIndex;
    private int _selectedOptionIndex = NoSelectedOptionIndex;

    /// <summary>Opens the options of a new task. Returns the index of the option that the player applies.</summary>
    public Task<int?> LetPlayerChooseOption(MakeoverTask task)
    {
        _appliedOptionIndex = new();
        OpenTaskOptions(task, isEditing: false);
        return _appliedOptionIndex.Task;
    }

    private void OpenTaskOptions(MakeoverTask task, bool isEditing)
    {
        // Must come before the task is set, as it clears _taskWithOpenOptions along with the old
        // buttons.
        CloseTaskOptions();
        _taskWithOpenOptions = task;
        var completedTask = isEditing ? _savedMakeoverProgress.FindCompletedTask(task) : null;
        // A finished task with saved option 2 opens with button 2 selected and the apply button
        // visible. A new task opens with -1, and the apply button stays hidden until an option is
        // clicked.
        _selectedOptionIndex = completedTask?.SelectedOptionIndex ?? NoSelectedOptionIndex;
        CancelOptionButton.SetActive(isEditing);
        ApplyOptionButton.SetActive(_selectedOptionIndex != NoSelectedOptionIndex);

        var visuals = task.Visuals!;
        var pose = AnimatedCharacter!.FindTaskAnimation(visuals.TaskAnimationName)?.PoseWhileChoosing;
        // Without a pose of the task this is null and ends an earlier pose. The previews then use
        // "smile".
        AnimatedCharacter.PlayOrStopPose(pose);
        CreateOptionButtons(visuals, pose ?? "smile");
    }

    private void CreateOptionButtons(MakeoverTaskVisuals visuals, string pose)
    {
        for (var index = 0; index < visuals.OptionCount; index++)
        {
            var option = ViewFactory.Create<MakeoverOptionButton>("MetaOption", OptionButtonParent);
            // Each preview is the saved outfit with this one option, so the choices made in other
            // tasks show as well.
            var preview = new CharacterAppearance(SavedOutfit.WithTaskOption(visuals, index).GetSkinsForCharacter(CharacterVisuals), pose);
            option.Initialize(preview, visuals, index, index == _selectedOptionIndex, () => PreviewOption(option));
            _optionButtons.Add(option);
        }
    }

    private void PreviewOption(MakeoverOptionButton optionButton)
    {
        if (_isEditUISliding || _taskWithOpenOptions?.Visuals is not { } visuals)
            return;
        _selectedOptionIndex = optionButton.OptionIndex;
        _optionButtons.ForEach(option => option.SetSelected(option == optionButton));
        ApplyOptionButton.SetActive(true);

        var character = AnimatedCharacter!;
        // Starts from the saved outfit each time, so options tried one after another don't add up.
        character.ShowOutfit(SavedOutfit.WithTaskOption(visuals, optionButton.OptionIndex), hasShadow: true);
        character.FindTaskAnimation(visuals.TaskAnimationName)?.PlayEffect("TryOnPuff");
        character.PlayGesture("admire");
    }

    /// <summary>
    /// For a new task the cancel button is hidden, so the back key does nothing and the row stays
    /// open.
    /// </summary>
    public void OnBackPressedInOptions()
    {
        if (CancelOptionButton.IsActiveInTree)
            OnCancelOptionClicked();
    }

    public void OnApplyOptionClicked()
    {
        if (_isEditUISliding || _taskWithOpenOptions is not { } task || _selectedOptionIndex == NoSelectedOptionIndex)
            return;
        // Cleared first, so that a second click returns at the check above. SetResult would throw
        // if it were called twice.
        _taskWithOpenOptions = null;
        AnimatedCharacter!.PlayOrStopPose(null);
        if (_isEditing)
            ChangeOptionOfCompletedTask(task);
        else
        {
            BoardSceneController.Instance!.CameraController.SlideMakeoverOptionPanelOut(OptionPanel);
            // The code that awaits the choice may run within this call, before the save is
            // requested below.
            _appliedOptionIndex?.SetResult(_selectedOptionIndex);
        }
        EventRaiser.RequestPlayerDataSave();
    }

    private void ChangeOptionOfCompletedTask(MakeoverTask task)
    {
        // Needs _selectedOptionIndex as the player left it. The portrait is rendered after this
        // change, so that it can show the new option.
        _savedMakeoverProgress.ChangeSelectedOption(task, _selectedOptionIndex);
        GameRoot.AvatarPortraitController.RenderPortraitAgain(task.Level, _isVisitingCharacter);
        AnimatedCharacter!.PlayGesture("cheer");
        ReturnToEditScreen(task);
    }

    public void OnCancelOptionClicked()
    {
        if (_isEditUISliding || _taskWithOpenOptions is not { } task)
            return;
        // Takes the previewed option off the figure. The saved progress was never touched.
        AnimatedCharacter!.ShowOutfit(SavedOutfit, hasShadow: true);
        ReturnToEditScreen(task);
        CloseTaskOptions();
    }

    /// <summary>
    /// Starts the slide and the zoom together. The zoom isn't awaited, so callers go on at once.
    /// </summary>
    private void ReturnToEditScreen(MakeoverTask task)
    {
        SetEditUIVisible(isVisible: true);
        ZoomOutAfterTask(task).FireAndForget();
    }

    /// <summary>
    /// Also works when no row is open or no character exists, so it can be called before opening
    /// and after errors.
    /// </summary>
    private void CloseTaskOptions()
    {
        AnimatedCharacter?.PlayOrStopPose(null);
        _optionButtons.ForEach(option => option.Node.Destroy());
        _optionButtons.Clear();
        _taskWithOpenOptions = null;
    }
}
