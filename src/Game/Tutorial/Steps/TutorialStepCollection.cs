namespace RibbonRoom;

/// <summary>All steps of the tutorial. Empty if the tutorials are switched off.</summary>
public sealed class TutorialStepCollection
{
    private readonly Dictionary<TutorialStepId, TutorialStepBase> _stepsById = [];

    public bool IsEmpty => _stepsById.Count == 0;
    public IEnumerable<TutorialStepBase> All => _stepsById.Values;

    public void Add(TutorialStepBase step) => _stepsById.Add(step.Id, step);

    /// <summary>Check this before blocking the input until a step opens, because the step may not exist.</summary>
    public bool Contains(TutorialStepId stepId) => _stepsById.ContainsKey(stepId);

    public TutorialStepBase? Find(TutorialStepId stepId) => _stepsById.GetValueOrDefault(stepId);

    /// <summary>Marks steps as completed without showing them.</summary>
    public void MarkCompleted(params ReadOnlySpan<TutorialStepId> steps)
    {
        foreach (var step in steps)
            Find(step)?.MarkCompleted();
    }
}
