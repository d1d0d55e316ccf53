namespace Workbench;

// Sends all input through the pointer, as if a real player used it.
public partial class HeadlessEngine
{
    /// <summary>What covered the button when the last tap should have hit it. Added to the error if the game then waits in vain.</summary>
    private string _obstacleOfLastTap = "";

    /// <returns>False if a button ignored the tap, for example because its popup is still opening. This is also logged.</returns>
    public bool Tap(string target)
    {
        var cover = FindNodeCoveringButton(target);
        _obstacleOfLastTap = cover == null ? "" : $"\nThe last tap did not reach '{target}', because {cover.Path} covered it";
        var hasReacted = TapAndCheckForReaction(GetScreenPosition(target));
        if (!hasReacted)
            Log.Info($"'{target}' did not react to the tap yet");
        return hasReacted;
    }

    /// <inheritdoc cref="Tap(string)"/>
    public bool TapAndCheckForReaction(Vector2 screenPosition)
    {
        var button = Pointer.HitTest(screenPosition)?.GetComponentInParents<IClickHandler>() as Button;
        var wasClicked = false;
        void OnButtonClicked(Button clicked) => wasClicked |= clicked == button;
        Button.AnyButtonClicked += OnButtonClicked;
        try
        {
            Tap(screenPosition);
        }
        finally
        {
            Button.AnyButtonClicked -= OnButtonClicked;
        }
        return button == null || wasClicked;
    }

    public void Tap(Vector2 screenPosition)
    {
        PressPointer(screenPosition);
        ReleasePointer();
    }

    public void Drag(string from, string to, float seconds = 0.2f) => Drag(GetScreenPosition(from), GetScreenPosition(to), seconds);

    public void Drag(Vector2 from, Vector2 to, float seconds = 0.2f)
    {
        PressPointer(from);
        MovePointerTo(to, seconds);
        ReleasePointer();
    }

    public void PressPointer(Vector2 screenPosition)
    {
        Pointer.QueueAction(PointerAction.Press, screenPosition);
        RunFrames(2);
    }

    public void MovePointerTo(Vector2 screenPosition, float seconds = 0.2f)
    {
        var start = Pointer.Position;
        var frameCount = Math.Max(1, (int)(seconds / FrameSeconds));
        for (var frame = 1; frame <= frameCount; frame++)
        {
            Pointer.QueueAction(PointerAction.Move, Vector2.Lerp(start, screenPosition, frame / (float)frameCount));
            RunFrames();
        }
        RunFrames(2);
    }

    public void ReleasePointer()
    {
        Pointer.QueueAction(PointerAction.Release, Pointer.Position);
        RunFrames();
    }

    /// <summary>A positive number of notches scrolls up.</summary>
    public void ScrollWheel(string target, float notches)
    {
        Pointer.QueueAction(PointerAction.Move, GetScreenPosition(target));
        Pointer.QueueAction(PointerAction.Wheel, new Vector2(0, notches));
        RunFrames();
    }

    public void PressKey(Key key)
    {
        Keyboard.QueueInput(key);
        RunFrames();
    }

    /// <summary>Converts a place to a screen position: "px:560,1200" in pixels from the top left, or the path of a node.</summary>
    public virtual Vector2 GetScreenPosition(string target)
    {
        if (target.StartsWith("px:") && target[3..].Split(',') is [var x, var y])
            return new Vector2(float.Parse(x), Screen.Height - float.Parse(y));
        var node = FindVisibleNode(target)
            ?? throw new HeadlessGameException($"'{target}' is not on the screen. The script command \"buttons\" lists what can be tapped");
        return Camera.WorldToScreen(node.WorldRect.Center);
    }

    /// <summary>Returns the node that a tap on this button would hit instead, or null.</summary>
    public static Node? FindNodeCoveringButton(string buttonPath)
    {
        var node = FindVisibleNode(buttonPath);
        if (node?.GetComponentInChildren<Button>() == null)
            return null;
        var topNode = Pointer.HitTest(Camera.WorldToScreen(node.WorldRect.Center));
        return topNode?.IsSelfOrDescendantOf(node) == true ? null : topNode;
    }

    public static bool CanPointerReach(Node node) =>
        Pointer.HitTest(Camera.WorldToScreen(node.WorldRect.Center))?.IsSelfOrDescendantOf(node) == true;

    public static IEnumerable<Node> GetReachableButtons() =>
        Node.Root.GetComponentsInChildren<Button>(activeOnly: true).Select(button => button.Node).Where(CanPointerReach);

    /// <summary>Finds the visible node with this path. If there are several, one that the pointer can reach is preferred.</summary>
    public static Node? FindVisibleNode(string path)
    {
        var visibleNodes = FindActiveNodes(path).Where(node => Camera.CurrentVisibleArea.Contains(node.WorldRect.Center)).ToList();
        return visibleNodes.Find(CanPointerReach) ?? visibleNodes.FirstOrDefault();
    }

    private static IEnumerable<Node> FindActiveNodes(string path)
    {
        var names = path.Split('/');
        return Node
            .Root.GetSelfAndDescendants()
            .Where(node => node.Name == names[^1] && node.IsActiveInTree && HasAncestorsNamed(node, names.AsSpan(..^1)));
    }

    // A name in a path can also be the end of a component's class name, so "Popup" matches any popup.
    private static bool HasAncestorsNamed(Node node, ReadOnlySpan<string> names)
    {
        for (var ancestor = node.Parent; ancestor is not null && !names.IsEmpty; ancestor = ancestor.Parent)
        {
            var name = names[^1];
            var isMatch =
                ancestor.Name == name
                || ancestor.Components.Any(component => component.GetType().Name.EndsWith(name, StringComparison.Ordinal));
            if (isMatch)
                names = names[..^1];
        }
        return names.IsEmpty;
    }
}
