namespace Groundwork;

/// <summary>
/// Brings a point or an item to the middle of a scroll view. A speed counts whole glides a second, whatever the distance.
/// </summary>
public static class ScrollViewFocusFunctions
{
    extension(ScrollView scrollView)
    {
        /// <summary>From 0 to 1 on each axis, the left and the bottom being 0.</summary>
        public Vector2 NormalizedPosition
        {
            get => new(scrollView.HorizontalPosition, scrollView.VerticalPosition);
            set => (scrollView.HorizontalPosition, scrollView.VerticalPosition) = (value.X, value.Y);
        }

        /// <summary>The point is measured from the content's lower left corner. An axis whose content fits stays as it is.</summary>
        public Vector2 GetCenteredScrollPosition(Vector2 focusPoint, bool isHorizontal)
        {
            var content = scrollView.Content;
            var position = scrollView.NormalizedPosition;
            int axis = isHorizontal ? 0 : 1;
            float viewLength = scrollView.Node.Size[axis];
            float scale = content.Scale[axis];
            float hiddenLength = content.Size[axis] * scale - viewLength;
            if (hiddenLength > 0)
                position[axis] = Maths.Clamp01((focusPoint[axis] * scale - viewLength / 2) / hiddenLength);
            return position;
        }

        public Vector2 GetCenteredScrollPosition(Node item, bool isHorizontal)
        {
            // Not by way of the world, where a popup that has yet to grow has no size.
            var point = item.Rect.Center;
            for (var node = item; node is not null && node != scrollView.Content; node = node.Parent)
                point = node.Position + point * node.Scale;
            return scrollView.GetCenteredScrollPosition(point - scrollView.Content.Rect.Min, isHorizontal);
        }

        public void JumpToItem(Node item, bool isHorizontal = false) =>
            scrollView.NormalizedPosition = scrollView.GetCenteredScrollPosition(item, isHorizontal);

        public void JumpToTop() => scrollView.NormalizedPosition = scrollView.NormalizedPosition.WithY(1);

        public void JumpToBottom() => scrollView.NormalizedPosition = scrollView.NormalizedPosition.WithY(0);

        public void JumpToRight() => scrollView.NormalizedPosition = scrollView.NormalizedPosition.WithX(1);

        public Task ScrollToItem(Node item, float speed, bool isHorizontal = false, Ease ease = Ease.OutQuad) =>
            scrollView.ScrollToNormalizedPosition(scrollView.GetCenteredScrollPosition(item, isHorizontal), speed, ease);

        public Task ScrollToBottom(float speed, Ease ease = Ease.OutQuad) =>
            scrollView.ScrollToNormalizedPosition(scrollView.NormalizedPosition.WithY(0), speed, ease);

        /// <summary>Runs in real time and ends with the view, or where the player scrolls herself. <paramref name="progress"/> hears of every step but the arrival.</summary>
        public async Task ScrollToNormalizedPosition(
            Vector2 targetPos,
            float speed,
            Ease ease = Ease.OutQuad,
            Action<float>? progress = null
        )
        {
            var start = scrollView.NormalizedPosition;
            var eased = EaseFunctions.GetEaseFunction(ease) ?? (t => t);
            scrollView.StopMovement();
            float t = 0;
            while (t < 1 && speed > 0)
            {
                if (scrollView.IsDragging || scrollView.Velocity != Vector2.Zero)
                    return;
                scrollView.NormalizedPosition = Vector2.Lerp(start, targetPos, eased(t));
                progress?.Invoke(t);
                await Async.WaitForNextFrame(scrollView.DestroyToken);
                t += speed * Time.RealDeltaSeconds;
            }
            scrollView.NormalizedPosition = targetPos;
        }
    }
}
